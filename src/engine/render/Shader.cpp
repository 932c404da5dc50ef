/*
 * Reads shaders and lists of shader names from text, and finds shaders by name. Shader::Load
 * collects properties, queue and passes, then enters the shader in the map of Loaded() under its
 * final name. Shader::Find looks there first and then in the resources, and a collection warms up
 * by calling Find for each of its names.
 */
#include "engine/render/Shader.h"

#include <algorithm>
#include <map>
#include <optional>

#include "engine/content/AssetKinds.h"
#include "engine/content/Description.h"
#include "engine/content/Resources.h"
#include "engine/render/PropertyLine.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

constexpr std::string_view kFolder = "Shaders/";

// Made at first use, so it doesn't depend on the order in which static objects are set up. The
// transparent comparison finds a string_view without building a string.
std::map<std::string, Ref<Shader>, std::less<>>& Loaded() {
  static std::map<std::string, Ref<Shader>, std::less<>> shaders;
  return shaders;
}

std::string NameFromPath(std::string_view path) {
  path = WithoutEnding(path);
  // "Shaders/UI/Glow.txt" becomes "UI/Glow"; a path without that folder gives just the file's bare
  // name.
  const size_t folder = path.find(kFolder);
  return std::string(folder == path.npos ? BareName(path) : path.substr(folder + kFolder.size()));
}

void ReadTags(const DescriptionLine& line, Shader::Pass& pass) {
  // Words 0 and 1 are "pass" and its name. "A=B" makes one tag, while "A" and "A=B=C" are refused.
  for (size_t i = 2; i < line.words.size(); ++i) {
    const auto parts = Split(line.words[i], "=");
    if (parts.size() != 2)
      throw FormatError("\"" + std::string(line.words[i]) + "\" is not a pass tag of the form NAME=VALUE");
    pass.tags.emplace_back(parts[0], parts[1]);
  }
}

// The lines between two others as they stand in the file. GLSL has its own meaning for a '#', and compile errors name
// the file's own lines.
std::string SourceBetween(const DescriptionLine& line, const char* end) {
  // One more than the text skips the line break. The limit matters when "fragment" is the last
  // line and no break follows.
  const char* const begin = std::min(line.text.data() + line.text.size() + 1, end);
  if (begin == end) return {};
  return "#line " + ToText(line.number + 1) + "\n" + std::string(begin, end);
}

}  // namespace

Shader* Shader::Find(std::string_view name) {
  const auto known = Loaded().find(name);
  if (known != Loaded().end() && known->second && !known->second->Path().empty()) return known->second;
  Shader* shader = Resources::Load<Shader>(std::string(kFolder).append(name));
  // A line "name" may have renamed the shader while it was loaded. One found by its path but named
  // otherwise doesn't count.
  return shader && shader->Name() == name ? shader : nullptr;
}

Asset* Shader::Load(AssetFile file) {
  Shader* shader = New<Shader>();
  shader->SetName(NameFromPath(file.path));
  std::optional<DescriptionLine> fragment;  // the line that began the function at hand
  const auto endFragment = [&](const char* end) {
    if (fragment) shader->m_passes.back().fragment = SourceBetween(*fragment, end);
    fragment.reset();
  };
  ReadDescription(file, [&](const DescriptionLine& line) {
    // Inside a function everything up to "end" is skipped here, so that GLSL isn't taken for
    // properties or passes.
    if (fragment) {
      if (line.Word(0) == "end") endFragment(line.text.data());
      return;
    }
    if (ReadProperty(line, file, shader->m_defaults)) return;
    const std::string_view kind = line.Word(0);
    if (kind == "name") {
      shader->SetName(line.Word(1));
    } else if (kind == "queue") {
      shader->m_renderQueue = ToInteger(line.Number(1));
    } else if (kind == "pass") {
      shader->m_passes.push_back({std::string(line.Word(1)), {}, {}});
      // A "fragment" before the first pass has nowhere to go and ends in the error below.
      ReadTags(line, shader->m_passes.back());
    } else if (kind == "fragment" && !shader->m_passes.empty()) {
      fragment = line;
    } else {
      throw FormatError("a shader has no \"" + std::string(kind) + "\"");
    }
  });
  // A function without "end" runs to the end of the file. If none is open, this does nothing.
  endFragment(reinterpret_cast<const char*>(file.bytes.data() + file.bytes.size()));
  // Entered last, when the name is final; a file that throws never gets here. A later shader of
  // the same name replaces the earlier one.
  Loaded()[shader->Name()] = shader;
  return shader;
}

bool Shader::HasProperty(PropertyKey key) const {
  const std::string_view name = key.Name();
  // "_MainTex_ST" counts as present if "_MainTex" has a default.
  return m_defaults.IsSet(key) || (name.ends_with("_ST") && m_defaults.IsSet(name.substr(0, name.size() - 3)));
}

int32_t Shader::FindPass(std::string_view lightMode) const {
  const auto pass = std::ranges::find_if(m_passes, [&](const Pass& pass) {
    return std::ranges::any_of(pass.tags,
                               [&](const auto& tag) { return tag.first == "LightMode" && tag.second == lightMode; });
  });
  // If several passes have this light mode, the first one wins.
  return pass == m_passes.end() ? -1 : static_cast<int32_t>(pass - m_passes.begin());
}

Asset* ShaderCollection::Load(AssetFile file) {
  ShaderCollection* collection = New<ShaderCollection>();
  ReadDescription(file, [&](const DescriptionLine& line) { collection->m_shaderNames.emplace_back(line.Word(0)); });
  return collection;
}

void ShaderCollection::WarmUp() {
  m_isWarmedUp = true;
  // Results are ignored: a name that leads to no shader is passed over, and the collection still
  // counts as warmed up.
  for (const std::string& name : m_shaderNames) Shader::Find(name);
}

}  // namespace Engine
