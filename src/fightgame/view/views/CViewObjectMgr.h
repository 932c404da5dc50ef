#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/runtime/Singleton.h"

namespace MavoGame {

class CViewBase;

// Owns all views, in the order of their creation. Each frame it updates them, also those that are made during the pass,
// and then destroys the finished ones, the last first. An error in a view is logged and ends that view.
class CViewObjectMgr : public ServerSingleton<CViewObjectMgr> {
 public:
  template <std::derived_from<CViewBase> View>
  std::shared_ptr<View> Create() {
    auto view = std::make_shared<View>();
    Add(view);
    return view;
  }
  std::shared_ptr<CViewBase> Create(std::string_view className);  // the full name; null for what is no view class

  void Add(std::shared_ptr<CViewBase> view);
  void Remove(CViewBase& view);  // without destroying it
  // All views, the oldest one first.
  const std::vector<std::shared_ptr<CViewBase>>& GetList() const { return m_listObject; }

  void Update(float fTime, float fDTime) override;
  void Destroy() override;

  static std::string GetMtInfo();  // for the developer panel: every view with its entities

  static void Describe(Engine::TypeInfo<CViewObjectMgr>& type);

 private:
  void DestroyFinished();

  std::vector<std::shared_ptr<CViewBase>> m_listObject, m_listDestory;
  size_t m_nextInPass = 0;  // a member, because a view's callback may remove views
};

}  // namespace MavoGame
