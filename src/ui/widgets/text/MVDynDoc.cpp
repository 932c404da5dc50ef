/*
 * Shows the table text of an id on a node's label and keeps the component only while it is still
 * needed. Both ways of creating one end in LookUp, which AddTo delays until the id is set.
 */
#include "ui/widgets/text/MVDynDoc.h"

#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/ScopedFlag.h"

namespace {

struct DynDocState {
  Engine::Dictionary<int32_t, std::string> labels;
  bool isAdding = false;  // the component that is being created doesn't know its id yet
};

DynDocState& DynDocs() {
  return Engine::FreshState<DynDocState>();
}

}  // namespace

Engine::Dictionary<int32_t, std::string>& MVDynDoc::doc_label() {
  return DynDocs().labels;
}

MVDynDoc* MVDynDoc::AddTo(Engine::Node& node, int32_t id, bool hasStatus, std::string_view text) {
  // A loop, because the node may carry several; a status on any of them is kept.
  while (MVDynDoc* older = node.Get<MVDynDoc>()) {
    hasStatus |= older->hasStatus;
    Engine::DestroyNow(older);
  }
  Engine::Ref<MVDynDoc> doc;
  {
    // OnCreated may run inside Add, when m_id is still 0; the flag keeps it from looking that up.
    const Widgets::ScopedFlag adding(DynDocs().isAdding);
    doc = node.Add<MVDynDoc>();
  }
  if (!doc) return nullptr;
  doc->m_id = id;
  doc->m_doc = text.empty() ? "id:" + Engine::ToText(id) : std::string(text);
  doc->hasStatus = hasStatus;
  doc->LookUp();
  // Reads as null if LookUp destroyed the component.
  return doc;
}

void MVDynDoc::OnCreated() {
  if (!DynDocs().isAdding) LookUp();
}

void MVDynDoc::LookUp() {
  if (const std::string* text = doc_label().Find(m_id)) {
    m_doc = *text;
    // The raw placeholders are not shown; the label waits for SetLocalText.
    if (m_doc.find("STRING") != m_doc.npos) return;
  }
  SetLocalText({});
  if (!hasStatus) Engine::DestroyNow(this);
}

void MVDynDoc::SetLocalText(std::span<const std::string> strs) {
  if (!m_label) m_label = GetNode().Get<Engine::Text>();
  if (m_label) m_label->SetText(Engine::FillPlaces(m_doc, strs));
}
