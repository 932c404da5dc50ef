#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/richtext/RichLines.h"

namespace Engine {
class Sprite;
class Texture;
}  // namespace Engine

namespace MavoGame {

// Marks the node of an emoji.
class UIRichTextRes final : public Engine::Component {
 public:
  void SetInUse() { m_destroyTime = std::numeric_limits<float>::max(); }
  void SetReadyToDestroy(float cacheTime);
  bool NeedDestroy() const;

  static void Describe(Engine::TypeInfo<UIRichTextRes>& type);

  float m_destroyTime = std::numeric_limits<float>::max();  // unscaled time
  int32_t m_id = 0;
};

// The emoji of the rich texts: their sizes, and a pool of their nodes for each id. A node that nobody has taken again
// for ten seconds is destroyed by the next sweep. GUIMgr drives it.
class UIRichTextMgr {
 public:
  static constexpr int32_t RICH_TEXT_ICON_ID_START = 7000;  // the resource of emoji 0
  static constexpr int32_t RICH_TEXT_EMOJI_WIDTH = 48, RICH_TEXT_EMOJI_HEIGHT = 48;
  static constexpr int32_t RICH_TEXT_RES_ITEM_CACHE_TIME = 10;
  static constexpr std::string_view RICH_TEXT_RES_POOL_NODE = "_richtext_pool_";
  static constexpr std::string_view RICH_TEXT_LOCAL_EMOJI_PATH_FORMAT =
      "Assets/Resource/ui/dynamic/icon/richtext/icon_{0}.png";

  static void Init();
  static void Update();
  static void CheckAllCacheImgsToDestroy();
  static void Destroy();  // the pooled nodes too; the sizes stay

  static int32_t GetEmojiResId(int32_t emojiId) { return emojiId + RICH_TEXT_ICON_ID_START; }
  // The size ends the resource's name: "smile_56x40".
  static void FetchRichImgResDetail(AssetData& rawData);
  static UIRichTextRes* CreateRichImgTrans(const AssetData& rawData, Engine::Node& parent, float lineDataZ);
  static void DestroyRichImgTrans(UIRichTextRes* richRes);  // into the pool
  static void ClearAllRichTextImgs(Engine::Component& richText);

  // The steps of an authoring tool, which the game doesn't have.
  static Engine::Sprite* GetLocalEmojiSprite(int32_t /*emojiId*/) { return nullptr; }
  static Engine::Texture* GetLocalEmojiTexture(int32_t /*emojiId*/) { return nullptr; }
  static void CopyFiles() {}

  static void Describe(Engine::TypeInfo<UIRichTextMgr>& type);

  static inline bool m_isRuntime = false;  // between Init and Destroy; only then do the emoji get their pictures
  static inline Engine::Ref<Engine::Node> m_richtextPoolTrans;
  static inline float m_nextCheckCacheTime = 0;
};

}  // namespace MavoGame
