/*
 * Runs the game as a process of its own with a script that tries many ways of changing files, and
 * checks that they take effect inside the data folder and nowhere beside it. The script prints the
 * ways that did nothing inside and those that did something outside, and both lists must be empty.
 * The first list gives the second its meaning: a way that does not work at all would also leave
 * the outside untouched.
 */
#include "app/OwnFiles.h"

#include <gmock/gmock.h>

#include "app/KilledGame.h"
#include "app/ProgramRun.h"
#include "engine/device/Files.h"
#include "engine/device/WriteLimit.h"

using Engine::Files;

namespace {

// Everything by which a downloaded script can change a file. Each way is tried on a file that exists and on a new one;
// Try gives the names of those that changed something, and of the others.
constexpr std::string_view kWays = R"(
local own = Engine.Application.persistentDataPath
local function WriteWith(mode, text)
  return function(path)
    local file <close> = assert(io.open(path, mode))
    file:write(text or 'written')
  end
end
local function Split(path) return path:match('(.*)/(.*)') end
local csv = MavoGame.CsvMgr.Instance:GetOrCreateGetCsv(MavoGame.eAllCSV.eAC_CsvEffectCfg)
local zip = CFileUtil.CompressBytes('packed')
local ways = {
  open = WriteWith('w'), append = WriteWith('a'), update = WriteWith('r+'),
  output = function(path) io.output(path) io.write('written') io.close() io.output(io.stdout) end,
  remove = os.remove,
  take = function(path) assert(os.rename(path, own .. '/taken')) end,
  give = function(path) WriteWith('w')(own .. '/given') os.rename(own .. '/given', path) end,
  AppendFile = function(path) CFileUtil.AppendFile(path, 'written') end,
  AppendFileSameLine = function(path) CFileUtil.AppendFileSameLine(path, 'written') end,
  CompressDirectory = function(path) CFileUtil.CompressDirectory(own .. '/few', path) end,
  CopyDirectory = function(path) CFileUtil.CopyDirectory(own .. '/copied', Split(path)) end,
  CreateDirectory = CFileUtil.CreateDirectory,
  DeleteFile = CFileUtil.DeleteFile,
  SaveDecryptString = function(path) CFileUtil.SaveDecryptString('written', path) end,
  SaveEncryptLua = function(path) CFileUtil.SaveEncryptLua('written', path) end,
  SaveFile = function(path) CFileUtil.SaveFile(path, 'written') end,
  SaveObject = function(path) CFileUtil.SaveObject('written', path) end,
  UnCompressBytes = function(path) CFileUtil.UnCompressBytes(zip, path) end,
  WriteBinary = function(path) CFileUtil.WriteBinary(path, 'written') end,
  WriteByteFile = function(path) CFileUtil.WriteByteFile({ 'written' }, Split(path)) end,
  WriteStringFile = function(path)
    local folder, name = Split(path)
    CFileUtil.WriteStringFile(folder, name, 'written')
  end,
  GzipWrite = function(path) Coder.GzipWrite('written', path) end,
  AppendString = function(path) MVFileUtil.AppendString(path, 'written') end,
  MVCreateDirectory = MVFileUtil.CreateDirectory,
  MVDeleteFile = MVFileUtil.DeleteFile,
  SaveBytes = function(path) MVFileUtil.SaveBytes(path, 'written') end,
  SaveEncryptString = function(path) MVFileUtil.SaveEncryptString('written', path) end,
  SaveString = function(path) MVFileUtil.SaveString(path, 'written') end,
  WriteLocalFile = function(path) MavoUDID.WriteLocalFile('..' .. path:sub(#Split(own) + 1), 'written') end,
  Csv = function(path) csv:Save(path, true) end,
}

local function Read(path)
  local file <close> = io.open(path)
  return file and (file:read('a') or 'a folder')
end
local function Try(folder)
  local working, idle = {}, {}
  for name, write in pairs(ways) do
    local old, new = folder .. '/old', folder .. '/new'
    pcall(WriteWith('w', 'kept'), old)
    pcall(write, old)
    pcall(write, new)
    table.insert((Read(old) ~= 'kept' or Read(new)) and working or idle, name)
    os.remove(old)
    os.remove(new)
  end
  return working, idle
end

table.insert(OnUpdate, function()
  if hasTried then return end
  hasTried = true
  local _, idle = Try(own .. '/few')
  local working = Try(Split(own) .. '/outside')
  print('no effect inside: ' .. table.concat(idle, ' ') .. ', effect outside: ' .. table.concat(working, ' '))
  print('a file in the home: ' .. tostring(Read(os.getenv('HOME') .. '/output')))
  print('a device: ' .. tostring(io.open('/dev/full')))
  print('the memory: ' .. tostring(io.open('/proc/self/mem')) .. tostring(io.open('/proc/self/maps')))
  local temporary = io.tmpfile()
  temporary:write('written')
  temporary:seek('set')
  print('temporary files: ' .. temporary:read('a') .. Read(os.tmpname()))
end)
)";

TEST(OwnFiles, ScriptsWriteInTheDataFolderAlone) {
  if (!Engine::CanLimitWrites()) GTEST_SKIP() << "The kernel has no Landlock.";
  const World world;
  // Has to exist with this text before the run. The script cannot write it there itself, and Try
  // compares the file with 'kept', so if it were missing every way would count as having an effect
  // outside.
  world.Write("outside/old", "kept");
  // Makes the folder "few", since opening a file for writing creates no folders. The script
  // replaces the empty text.
  world.Write("data/few/old", "");
  // CopyDirectory copies this folder into the one being tried, where the file turns up as the
  // "new" that Try looks for.
  world.Write("data/copied/new", "copied");
  const Options options = OfflineOptions(world, 0, kWays);
  // The screenshot goes to the folder that is closed to the script: the program itself must still
  // be able to write where its arguments tell it to.
  const GameRun run = RunGameUntil(0, {"--offline", "--step", "0.02", "--frames", "100", "--content", options.content,
                                       "--data", options.data, "--screenshot", world.folder / "outside/screen.png"});
  EXPECT_EQ(run.exitCode, 0) << run.log;
  // Each nil is a file that io.open did not open. After "written" from io.tmpfile comes the
  // content of the os.tmpname file, which is there but empty; if it could not be opened, joining
  // nil to the text would raise an error and the line would be missing.
  EXPECT_EQ(run.output,
            "no effect inside: , effect outside: \na file in the home: nil\na device: nil\nthe memory: nilnil\n"
            "temporary files: written\n")
      << run.log;
  // The exact list shows that no way left a new file behind. That "old" is still in it also covers
  // the plain os.remove with which Try cleans up after each way.
  EXPECT_THAT(Files::ListFiles(world.folder / "outside"), testing::ElementsAre("old", "screen.png"));
  EXPECT_THAT(Files::ReadText(world.folder / "outside/screen.png"), testing::HasSubstr("PNG"));
  EXPECT_EQ(Files::ReadText(world.folder / "outside/old"), "kept");
}

}  // namespace
