#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Instances of the style templates (buttons, inputs, page backgrounds) from which the UI generator builds, by file
// name. They wait active on the pool's node below the UI root, far off the screen. The first item of a key is its
// template, and is copied when no other is left.
class MVUIStylePool final : public Engine::Component {
 public:
  using Node = Engine::Node;

  static void Describe(Engine::TypeInfo<MVUIStylePool>& type);

  static inline bool cacheNewLoadItem = true;  // a template that LoadStyle loads is kept; the game loads none

  static MVUIStylePool* instance();  // made at the first use
  static void Init(int32_t /*initItemNum*/ = 0) { instance(); }
  static std::string Name2Key(std::string_view fileName);  // "UI/Style/btn" is "UI@Style@btn"

  // Null for a style that was never prepared.
  Node* LoadStyle(std::string_view fileName, Node* parent);
  // The running game has no style files: whoever has them prepares their templates.
  Node* LoadPrefab(std::string_view /*fileName*/, Node* /*parent*/) { return nullptr; }
  void OnItemReturn(std::string_view fileName, Node* item);

  // A bad argument is an error line, and nothing changes.
  bool Has(std::string_view key) const;
  // Adds `size` items: copies of this one, and with `includeThis` the item itself as the first of them.
  void Prepare(std::string_view key, Node* item, int32_t size, bool includeThis);
  Node* Pop(std::string_view key, Node* parent);
  void Push(std::string_view key, Node* item);

 private:
  void Keep(const std::string& key, Node& item, Engine::Vector3 position);

  Engine::Dictionary<std::string, std::vector<Engine::Ref<Node>>> m_itemTable;
};
