#pragma once

#include "engine/values/Conversion.h"

namespace MavoGame {

class JGameStream;

// The values of ResInfo::iType.
struct ResType {
  static constexpr std::string_view None = "nono";
  static constexpr std::string_view ManifestResource = "mainInfo";
  static constexpr std::string_view ResInfosResource = "resInfo";
  static constexpr std::string_view CsvListResource = "csvInfo";
  static constexpr std::string_view PanelResource = "panelInfo";
  static constexpr std::string_view EffectResource = "effectInfo";
  static constexpr std::string_view IconResource = "IconInfo";
  static constexpr std::string_view ModelResource = "ModelInfo";
  static constexpr std::string_view SceneCfgResource = "sceneCfgInfo";
  static constexpr std::string_view LightMapResource = "lightMapInfo";
  static constexpr std::string_view SceneDataResource = "sceneDataInfo";
  static constexpr std::string_view BoneResource = "boneInfo";
  static constexpr std::string_view ShaderResource = "shaderInfo";
  static constexpr std::string_view SoundResource = "soundInfo";
  static constexpr std::string_view PreloadShaderResource = "preShaderInfo";
  static constexpr std::string_view TimelineResource = "timelineInfo";
  static constexpr std::string_view TextureResource = "textureInfo";
  static constexpr std::string_view SpineResource = "spineInfo";
  static constexpr std::string_view SpriteAnimation = "spriteAnimation";

  static bool IsKnown(std::string_view iType);
};

// What is known of one resource of the fight game before it is loaded: which bundle, which asset in it, and its kind.
struct ResInfo {
  static inline const std::string PKG_NAME = "fightgame";
  static const std::vector<std::string> MainResPrefix;

  int32_t nResID = 0;
  std::string strUrl;   // the bundle's path inside the package
  std::string strName;  // the main asset
  std::string iType;    // its kind, such as "soundInfo"
  std::string bz;       // a remark, which only the table form has
  bool m_bDepend = false;
  int32_t m_size = 0;

  // The two resources that the list itself does not hold.
  static ResInfo OfResourceList();
  static ResInfo OfTables();

  std::string GetAssetPath() const;        // "fightgame/config/allcsvinfo"
  std::string GetAssetBundlePath() const;  // "fightgame%config%allcsvinfo.assetbundle"

  // One record of the resource list. Load gives false when the stream ends inside the record.
  void Save(JGameStream& stream) const;
  bool Load(JGameStream& stream);
  int32_t SavedSize() const;

  static std::string_view PrefixString2Type(std::string_view strName);
  static std::string_view GetPrefixString(std::string_view strName);  // with its underscore
  static bool IsMainResFile(std::string_view name);

  static void Describe(Engine::TypeInfo<ResInfo>& type);
};

}  // namespace MavoGame
