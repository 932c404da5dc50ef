#include "engine/device/Files.h"
#include "engine/script/ScriptFixture.h"
#include "engine/script/ScriptState.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {

class ChunkLoadingTest : public ScriptTest {
 protected:
  ChunkLoadingTest() { scripts = ScriptState::Make(); }

  TemporaryFolder folder;
};

TEST_F(ChunkLoadingTest, TextIsLoadedAsLuaDoes) {
  const std::string file = folder / "file.lua";
  Files::Write(file, "a = (a or 0) + 1 return a, ...");
  scripts->SetGlobal("file", file);
  const std::pair<const char*, const char*> lines[] = {
      {"return select(2, pcall(load('return a', 'x', 't', nil)))", "[string \"x\"]:1: attempt to index a nil value"},
      {"local pieces = {'return ', '4', '2'} return load(function() return table.remove(pieces, 1) end)()", "42"},
      {"return select(2, load('x x'))", "[string \"x x\"]:1: syntax error near 'x'"},
      {"return select(2, load('x x', '=name'))", "name:1: syntax error near 'x'"},
      {"return select(2, load(function() return {} end))", "Test:1: reader function must return a string"},
      {"return select(2, pcall(load, nil))", "bad argument #1 to 'load' (function expected, got nil)"},
      {"local e = {} loadfile(file, 't', e)() return e.a", "1"},
      {"dofile(file) return dofile(file)", "2"},
      {"return coroutine.wrap(function() dofile(file) return a end)()", "3"},
      {"return select(2, loadfile('nowhere'))", "cannot open nowhere"},
      {"return (select(2, pcall(dofile, 'nowhere')))", "cannot open nowhere"}};
  for (const auto& [chunk, result] : lines) {
    EXPECT_EQ(Run(chunk).substr(0, std::string_view(result).size()), result) << chunk;
  }
}

TEST_F(ChunkLoadingTest, FilesAreReadAsLuaDoes) {
  Files::Write(folder / "lines", "one\n2 3\nfour");
  scripts->SetGlobal("file", std::string(folder / "lines"));
  const std::pair<const char*, const char*> lines[] = {
      {"local all = '' for line in io.lines(file) do all = all .. line .. ';' end return all", "one;2 3;four;"},
      {"local f = io.open(file) f:read() local all = '' for a, b in f:lines('n', 'L') do all = all .. a .. b break end "
       "return all .. f:read('a')",
       "2 3\nfour"},
      {"io.input(file) local first = io.read() for line in io.lines() do return first .. line end", "one2 3"},
      {"local next, _, _, f = io.lines(file, 2, 99) next() return tostring(next()) .. io.type(f)", "nilclosed file"},
      {"return select(2, pcall(io.lines, 'nowhere'))", "nowhere: No such file or directory"}};
  for (const auto& [chunk, result] : lines) EXPECT_EQ(Run(chunk), result) << chunk;
}

// A changed chunk ends the program with a segmentation fault, or runs what it likes. So a script tries every function
// of Lua's libraries, and whatever a hook or a reader function sees of those that run.
TEST_F(ChunkLoadingTest, NothingLoadsACompiledChunk) {
  scripts->SetGlobal("file", std::string(folder / "compiled"));
  scripts->SetGlobal("folder", folder.Path().string());
  const std::string tried = Run(R"(
    local compiled = string.dump(function() hasRun = true end)
    local output = io.open(file, 'wb')
    output:write(compiled)
    output:close()
    package.path = folder .. '/?'

    local found, count = {}, 0
    local function Note(value)
      if type(value) == 'function' and not found[value] then found[value], count = true, count + 1 end
    end
    for _, library in ipairs({ _G, string, table, math, coroutine, utf8, debug, package, package.searchers }) do
      for _, value in pairs(library) do Note(value) end
    end
    found[print] = nil

    local function NoteCallers()
      for level = 1, 20 do
        local caller = debug.getinfo(level, 'Sf')
        if not caller then break end
        if caller.what == 'C' then Note(caller.func) end
      end
    end
    debug.sethook(NoteCallers, 'cr')
    load(function() NoteCallers() end)
    load(compiled)
    loadfile(file)
    pcall(dofile, file)
    pcall(require, 'compiled')
    pcall(collectgarbage)
    debug.sethook()

    local tried = {}
    for each in pairs(found) do table.insert(tried, each) end
    local function Call(each, ...)
      for _, result in ipairs(table.pack(pcall(each, ...))) do
        if type(result) == 'function' and not found[result] then pcall(result) end
      end
    end
    for _, each in ipairs(tried) do
      for _, mode in ipairs({ 'b', 'bt' }) do
        for _, chunk in ipairs({ compiled, file, 'compiled' }) do
          Call(each, chunk, 'name', mode)
          Call(each, chunk, mode)
        end
        local piece = compiled
        Call(each, function()
          local given = piece
          piece = nil
          return given
        end, 'name', mode)
      end
    end
    return tostring(hasRun) .. (count > 80 and ' many' or ' few')
  )");
  EXPECT_EQ(tried, "nil many");
}

TEST_F(ChunkLoadingTest, WhatReachesBehindFunctionsIsGone) {
  EXPECT_EQ(Run(R"(
    local names = {}
    for name in pairs(debug) do table.insert(names, name) end
    table.sort(names)
    return table.concat(names, ' '))"),
            "gethook getinfo sethook traceback");
}

TEST_F(ChunkLoadingTest, TheFunctionsOfCppOnTheStackAreHidden) {
  EXPECT_EQ(Run(R"(
    local found = {}
    debug.sethook(function() found[debug.getinfo(2, 'f').func or 'hidden'] = true end, 'c')
    for root in pairs(Engine.Scene.Roots()) do end
    debug.getinfo(1)
    debug.sethook()
    found[pairs], found[debug.sethook] = nil, nil
    return tostring(next(found)) .. tostring(next(found, 'hidden')))"),
            "hiddennil");
  EXPECT_EQ(Run(R"(
    local function Where(level) return debug.getinfo(level, 'l').currentline end
    local here = debug.getinfo(1, 'Slf')
    local inside = coroutine.create(function() coroutine.yield() end)
    coroutine.resume(inside)
    return Where(1) .. ' ' .. Where(2.0) .. ' ' .. here.currentline .. here.what .. type(here.func) .. ' ' ..
           debug.getinfo(inside, 1, 'l').currentline .. ' ' .. tostring(debug.getinfo(99)) .. debug.getinfo(print).what ..
           tostring(debug.getinfo(print).func == print))"),
            "2 6 3mainfunction 4 nilCtrue");
}

}  // namespace
