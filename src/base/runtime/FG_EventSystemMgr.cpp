#include "base/runtime/FG_EventSystemMgr.h"

#include <algorithm>

#include "engine/scene/FreshState.h"

namespace MavoGame {

FG_EventSystemMgr* FG_EventSystemMgr::Instance() {
  struct Kept {
    FG_EventSystemMgr instance;
  };
  return &Engine::FreshState<Kept>().instance;
}

void FG_EventSystemMgr::AddListener(FG_GameEvent key, FGEventDelegate func) {
  std::shared_ptr<List>& list = m_eventDics[static_cast<int32_t>(key)];
  if (!list) list = std::make_shared<List>();
  if (std::ranges::find(*list, func) == list->end()) list->push_back(std::move(func));
}

void FG_EventSystemMgr::RemoveListener(FG_GameEvent key, const FGEventDelegate& func) {
  const std::shared_ptr<List>* found = m_eventDics.Find(static_cast<int32_t>(key));
  if (!found) return;
  List& list = **found;
  const FGEventDelegate unwanted = func;  // a copy, because it may refer into the list
  for (size_t index = 0; index < list.size();) {
    if (list[index] == unwanted) {
      list[index] = list.back();
      list.pop_back();
    } else {
      ++index;
    }
  }
}

void FG_EventSystemMgr::DispatchEvent(FG_GameEvent key, const Engine::Value& param) {
  const std::shared_ptr<List>* found = m_eventDics.Find(static_cast<int32_t>(key));
  if (!found) return;
  const std::shared_ptr<List> list = *found;
  for (size_t index = 0; index < list->size(); ++index) {
    const FGEventDelegate listener = (*list)[index];
    listener(param);
  }
}

}  // namespace MavoGame
