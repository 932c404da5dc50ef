#include <cstdio>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <map>
#include <string>

#include "app/SetUp.h"
#include "app/reference/DefinitionFiles.h"
#include "app/reference/PlainText.h"
#include "engine/device/Files.h"

// Writes what scripts can use, from the registered classes and from the names and comments in the C++ sources.
// The build runs it: reference SOURCES TARGET
namespace {

using Engine::Files;

// The folder may be somebody's, who has scripts of his own there.
bool IsDefinitionFile(const std::string& path) {
  return Files::ReadText(path).starts_with("---@meta\n");
}

// An unchanged file keeps its time, so that editors don't read it again.
void WriteIfChanged(const std::string& path, const std::string& text) {
  if (!Files::Exists(path) || Files::ReadText(path) != text) Files::WriteSafely(path, text);
}

void WriteReference(const std::string& sources, const std::string& target) {
  const Reference::Pages pages = Reference::MakePages(sources);
  const std::map<std::string, std::string> definitions = Reference::DefinitionFiles(pages);
  Files::CreateFolder(target);
  for (const std::string& old : Files::ListFiles(target, ".lua")) {
    if (!definitions.contains(old) && IsDefinitionFile(target + "/" + old)) Files::Delete(target + "/" + old);
  }
  for (const auto& [name, text] : definitions) WriteIfChanged(target + "/" + name, text);
  Files::WriteSafely(target + "/members.txt", Reference::PlainText(pages));  // its time tells the build that all is new
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "reference SOURCES TARGET\n";
    return 2;
  }
  int code = 0;
  try {
    SetUpGame();
    WriteReference(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    code = 1;
  }
  std::fflush(nullptr);
  std::_Exit(code);  // nothing that the game has set up needs an end
}
