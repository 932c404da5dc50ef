/*
 * Keeps the list of living views, updates them and takes the ended ones away. Update moves
 * m_nextInPass over m_listObject and gathers the views that return false or fail in m_listDestory,
 * which DestroyFinished empties after the pass. A view's m_isListed tells whether it has a place
 * in the list, so the methods that add or remove views must change both.
 */
#include "fightgame/view/views/CViewObjectMgr.h"

#include <algorithm>
#include <utility>

#include "engine/device/Guarded.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Conversion.h"
#include "engine/values/Format.h"
#include "fightgame/view/views/CViewBase.h"

namespace MavoGame {
namespace {

std::string DebugTextOfView(const CViewBase& view) {
  const Engine::ClassInfo* info = Engine::ClassRegistry::Instance().Find(typeid(view));
  std::string text = Engine::Format("{0} 内部ent数量：{1}\n", (info ? *info : Engine::ClassOf<CViewBase>()).FullName(),
                                    static_cast<int32_t>(view.Handles().size()));
  for (int32_t index = 0; index < std::ssize(view.Handles()); ++index) {
    const std::shared_ptr<NewEntity> entity = view.GetEnt(index);
    text += !entity ? "空ent" : !entity->m_object ? "空对象" : entity->m_object->Name();
    text += '\n';
  }
  return text;
}

}  // namespace

std::shared_ptr<CViewBase> CViewObjectMgr::Create(std::string_view className) {
  const Engine::ClassInfo* info = Engine::ClassRegistry::Instance().Find(className);
  if (!info || !info->create || !info->Is(Engine::ClassOf<CViewBase>())) return nullptr;
  // The pointer in the record has no owner and deletes nothing; the record only carries the new
  // object through the conversion. The shared_ptr made from the result is the one that owns it.
  const Engine::Value made = Engine::Record{info, std::shared_ptr<void>(std::shared_ptr<void>(), info->create())};
  std::shared_ptr<CViewBase> view(static_cast<CViewBase*>(Engine::RecordFrom(made, Engine::ClassOf<CViewBase>())));
  Add(view);
  return view;
}

void CViewObjectMgr::Add(std::shared_ptr<CViewBase> view) {
  if (view && !std::exchange(view->m_isListed, true)) m_listObject.push_back(std::move(view));
}

void CViewObjectMgr::Remove(CViewBase& view) {
  const auto found = std::ranges::find(m_listObject, &view, &std::shared_ptr<CViewBase>::get);
  if (found == m_listObject.end()) return;
  // With m_nextInPass at 3, removing index 1 moves the view at 3 down to 2. Without the step back
  // that view would miss this pass.
  if (static_cast<size_t>(found - m_listObject.begin()) < m_nextInPass) --m_nextInPass;
  view.m_isListed = false;
  m_listObject.erase(found);
}

void CViewObjectMgr::Update(float fTime, float fDTime) {
  for (m_nextInPass = 0; m_nextInPass < m_listObject.size();) {
    // The copy keeps the view alive if its own update removes it, and the counter is already past
    // it, as Remove expects.
    std::shared_ptr<CViewBase> view = m_listObject[m_nextInPass++];
    if (!Engine::Guarded(false, [&] { return view->Update(fTime, fDTime); })) m_listDestory.push_back(std::move(view));
  }
  if (!m_listDestory.empty()) DestroyFinished();
}

void CViewObjectMgr::DestroyFinished() {
  const std::vector<std::shared_ptr<CViewBase>> finished = std::exchange(m_listDestory, {});
  for (auto view = finished.rbegin(); view != finished.rend(); ++view) Engine::Guarded([&] { (*view)->Destroy(); });
  // The flags fall only after all Destroy calls, so one pass over the list can drop the finished
  // views together.
  for (const std::shared_ptr<CViewBase>& view : finished) view->m_isListed = false;
  std::erase_if(m_listObject, [](const std::shared_ptr<CViewBase>& view) { return !view->m_isListed; });
}

void CViewObjectMgr::Destroy() {
  // The list is emptied first, so a Destroy that adds or removes views can't disturb this loop.
  for (const std::shared_ptr<CViewBase>& view : std::exchange(m_listObject, {})) {
    view->m_isListed = false;
    Engine::Guarded([&] { view->Destroy(); });
  }
}

std::string CViewObjectMgr::GetMtInfo() {
  const auto count = static_cast<int32_t>(Instance() ? Instance()->m_listObject.size() : 0);
  std::string text = Engine::Format(" 数量[{0}]:\n", count);
  for (int32_t index = 0; index < count; ++index)
    text += Engine::Format("{0}.{1}", index, DebugTextOfView(*Instance()->m_listObject[index]));
  return text;
}

}  // namespace MavoGame
