/*
 * Describes one resource by kind, path and name, saves and loads that description in a stream, and
 * works out a kind from a name. Save, Load and SavedSize share one layout: three strings, each
 * after its length, then two 32-bit numbers and a flag, so a change to one needs the same change
 * in the others. PrefixString2Type tries the whole name first and then the prefix that
 * GetPrefixString cuts off.
 */
#include "framework/config/csv/ResInfo.h"

#include <algorithm>

#include "base/containers/JGameStream.h"
#include "engine/values/Text.h"

namespace MavoGame {
namespace {

// IsKnown accepts only what is listed here, so a new kind must be added to this list too.
constexpr std::string_view kKinds[] = {
    ResType::None,
    ResType::ManifestResource,
    ResType::ResInfosResource,
    ResType::CsvListResource,
    ResType::PanelResource,
    ResType::EffectResource,
    ResType::IconResource,
    ResType::ModelResource,
    ResType::SceneCfgResource,
    ResType::LightMapResource,
    ResType::SceneDataResource,
    ResType::BoneResource,
    ResType::ShaderResource,
    ResType::SoundResource,
    ResType::PreloadShaderResource,
    ResType::TimelineResource,
    ResType::TextureResource,
    ResType::SpineResource,
    ResType::SpriteAnimation,
};

struct KindOfName {
  std::string_view name, kind;
};

constexpr KindOfName kKindsOfWholeNames[] = {
    {"allresinfo", ResType::ResInfosResource},
    {"allcsvinfo", ResType::CsvListResource},
    {"static_shader", ResType::PreloadShaderResource},
};

constexpr KindOfName kKindsOfPrefixes[] = {
    {"c_", ResType::ModelResource},      {"scene_", ResType::ModelResource},  {"mo_", ResType::ModelResource},
    {"fight_", ResType::PanelResource},  {"panel_", ResType::PanelResource},  {"fx_", ResType::EffectResource},
    {"icon_", ResType::IconResource},    {"cfg_", ResType::SceneCfgResource}, {"lm_", ResType::LightMapResource},
    {"sd_", ResType::SceneDataResource}, {"bo_", ResType::BoneResource},      {"shader_", ResType::ShaderResource},
    {"snd_", ResType::SoundResource},    {"tl_", ResType::TimelineResource},  {"t_", ResType::TextureResource},
    {"sp_", ResType::SpineResource},
};

// 4 + 4 + 1 = 9 bytes: nResID, m_size and the one byte of m_bDepend.
constexpr int32_t kResInfoNumbersSize = 2 * sizeof(int32_t) + 1;

// The stream itself reads past its end without a word.
bool ReadWholeString(JGameStream& stream, std::string& text) {
  int32_t length = 0;
  // The length is tested against the rest before it is used: with 10 bytes left, a length of 12 is
  // refused.
  if (stream.ReadInt(length) != sizeof(length) || length < 0 || length > stream.GetRest()) return false;
  return stream.ReadString(text, length);
}

}  // namespace

bool ResType::IsKnown(std::string_view iType) {
  return std::ranges::find(kKinds, iType) != std::end(kKinds);
}

const std::vector<std::string> ResInfo::MainResPrefix = {
    "allresinfo", "allcsvinfo",    "alllua", "panel_", "icon_",  "fx_", "mo_", "cfg_",   "lm_", "sd_", "bo_", "shader_",
    "snd_",       "static_shader", "tl_",    "fight_", "scene_", "c_",  "C_",  "Fight_", "t_",  "sp_", "eff_"};

ResInfo ResInfo::OfResourceList() {
  return {.strUrl = "config/allresinfo",
          .strName = "allresinfo",
          .iType = std::string(ResType::ResInfosResource),
          .bz = ""};
}

ResInfo ResInfo::OfTables() {
  return {
      .strUrl = "config/allcsvinfo", .strName = "allcsvinfo", .iType = std::string(ResType::CsvListResource), .bz = ""};
}

std::string ResInfo::GetAssetPath() const {
  return PKG_NAME + '/' + strUrl;
}

std::string ResInfo::GetAssetBundlePath() const {
  // The url "config/allcsvinfo" becomes "%config%allcsvinfo.assetbundle" after the package name,
  // so the result has no folders.
  return Engine::Replace(GetAssetPath(), "/", "%") + ".assetbundle";
}

void ResInfo::Save(JGameStream& stream) const {
  stream.WriteString(iType);
  stream.WriteString(strUrl);
  stream.WriteString(strName);
  stream.WriteInt(nResID);
  stream.WriteInt(m_size);
  stream.WriteBool(m_bDepend);
}

bool ResInfo::Load(JGameStream& stream) {
  // On false, the strings read so far have already replaced the old ones, and the object holds a
  // mix of both.
  if (!ReadWholeString(stream, iType) || !ReadWholeString(stream, strUrl) || !ReadWholeString(stream, strName) ||
      stream.GetRest() < kResInfoNumbersSize) {
    return false;
  }
  stream.ReadInt(nResID);
  stream.ReadInt(m_size);
  stream.ReadBool(m_bDepend);
  return true;
}

int32_t ResInfo::SavedSize() const {
  return JGameStream::StringInFileSize(iType) + JGameStream::StringInFileSize(strUrl) +
         JGameStream::StringInFileSize(strName) + kResInfoNumbersSize;
}

std::string_view ResInfo::PrefixString2Type(std::string_view strName) {
  // Whole names go first, since "static_shader" would otherwise be looked up as "static_", which
  // is no listed prefix.
  const auto whole = std::ranges::find(kKindsOfWholeNames, strName, &KindOfName::name);
  if (whole != std::end(kKindsOfWholeNames)) return whole->kind;
  const auto prefix = std::ranges::find(kKindsOfPrefixes, GetPrefixString(strName), &KindOfName::name);
  return prefix != std::end(kKindsOfPrefixes) ? prefix->kind : ResType::None;
}

std::string_view ResInfo::GetPrefixString(std::string_view strName) {
  const size_t underscore = strName.find('_');
  // The underscore stays in the result, as in the keys of kKindsOfPrefixes: "mo_hero_01" gives
  // "mo_".
  return underscore == strName.npos ? "" : strName.substr(0, underscore + 1);
}

bool ResInfo::IsMainResFile(std::string_view name) {
  // These two are refused wherever they stand in the name, so "fx_fire.manifest" fails although
  // "fx_" is a main prefix.
  if (name.find(".meta") != name.npos || name.find(".manifest") != name.npos) return false;
  return std::ranges::any_of(MainResPrefix, [&](const std::string& prefix) { return name.starts_with(prefix); });
}

}  // namespace MavoGame
