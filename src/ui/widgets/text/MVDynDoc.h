#pragma once

#include <span>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Text;
}

// Binds the text on its node to an id of the scripts' text table. When it is created it shows the text of its id and
// removes itself. It stays when that text has placeholders (STRING0, STRING1, ...), which later calls fill, and when a
// status drives the node.
class MVDynDoc final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVDynDoc>& type);

  // The texts by id. The facades replace the table as a whole.
  static Engine::Dictionary<int32_t, std::string>& doc_label();

  // Adds one that knows its id before its first look-up, which runs now, on a hidden node too. An id that the table
  // lacks reads `text`, else "id:7". It replaces the node's older binding, whose text may be in another language; a
  // status that drove that one drives the new one. Null when the component has removed itself.
  static MVDynDoc* AddTo(Engine::Node& node, int32_t id, bool hasStatus = false, std::string_view text = {});

  std::string m_doc;  // shown as it is when the table lacks the id
  // The id of the text.
  int32_t m_id = 0;
  // The text that shows it.
  Engine::Ref<Engine::Text> m_label;
  bool hasStatus = false;

  // Takes the text of `m_id`, as at its creation. May destroy the component.
  void LookUp();
  void SetLocalText(std::span<const std::string> strs);
  void SetLocalTextOneStr(const std::string& str) { SetLocalText({&str, 1}); }

  void OnCreated() override;
};

// Only holds the id and the text of a node, for those who edit templates.
class MVDynDocEditor final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVDynDocEditor>& type);

  std::string m_doc;
  int32_t m_id = 0;
};
