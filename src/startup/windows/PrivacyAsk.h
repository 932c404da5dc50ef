#pragma once

#include <cstdint>
#include <string>

#include "core/json/JSONObject.h"
#include "engine/values/Callback.h"
#include "startup/windows/WindowBaseCtl.h"
#include "startup/windows/WindowBaseView.h"

class MVUIScrollView;

// The privacy prompt, the plugin "PrivacyAsk". Its one button calls the function "m_ok_callback" of the opening message
// and closes the window.
class PrivacyAskCtl final : public WindowBaseCtl {
 public:
  Engine::Routine action_open(Engine::Table param) override;
  Engine::Routine action_close(Engine::Table param) override;
  Engine::Routine action_agree_tracking_btn(Engine::Table param);

  static void Describe(Engine::TypeInfo<PrivacyAskCtl>& type);

 private:
  Engine::Callback<void()> _okCallback;
};

// Shows the texts of the server's privacy document. Where that has none, the template's stays.
class PrivacyAskView final : public WindowBaseView {
 public:
  void view_init(const Engine::Table& param) override;
  Engine::Routine view_open(Engine::Table param) override;
  Engine::Routine view_close(Engine::Table param) override;
  std::string GetUserPrivacyString(int32_t key) const;

  static void Describe(Engine::TypeInfo<PrivacyAskView>& type);

 private:
  Engine::Ref<MVUIScrollView> _scrollView;
  JSONObject _privacyJson = nullptr;  // the game never fills it
};
