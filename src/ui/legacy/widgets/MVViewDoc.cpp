/*
 * Links a view's labels to text ids. Init parses m_doc into m_item_list, GetIdList gives out the
 * ids in that order, and SetTexts matches texts to labels by the same index, so the list must not
 * change between the two.
 */
#include "ui/legacy/widgets/MVViewDoc.h"

#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/text/MVDynDoc.h"
#include "ui/widgets/text/SetText.h"

void MVViewDoc::Init() {
  m_item_list.clear();
  for (const std::string_view line : Engine::Split(m_doc, "\n")) {
    const std::vector<std::string_view> parts = Engine::Split(line, " ");
    // "top/title 12" gives path "top/title" and id 12.
    if (const std::optional<int32_t> id = parts.size() > 1 ? Engine::ReadInt32(parts[1]) : std::nullopt) {
      m_item_list.push_back({*id, std::string(parts[0])});
    }
  }
}

std::vector<int32_t> MVViewDoc::GetIdList() const {
  std::vector<int32_t> ids;
  for (const Item& item : m_item_list) ids.push_back(item.m_id);
  return ids;
}

void MVViewDoc::SetTexts(const std::vector<std::string>& texts) {
  for (size_t i = 0; i < texts.size() && i < m_item_list.size(); ++i) {
    Engine::Node* label = GetNode().Find(m_item_list[i].m_path);
    // A missing label still uses up its text, so the later ones keep their places.
    if (!label) continue;
    if (texts[i].find("STRING") == std::string::npos) {
      Widgets::SetText(*label, {texts[i]});
    } else if (auto* present = label->Get<MVDynDoc>()) {
      // Reuses the component from an earlier call instead of adding another.
      present->m_id = m_item_list[i].m_id;
      present->m_doc = texts[i];
    } else {
      MVDynDoc::AddTo(*label, m_item_list[i].m_id, true, texts[i]);
    }
  }
}
