#include "startup/loading/LoadingView.h"

#include <algorithm>
#include <utility>

#include "core/account/LoginModel.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/settings/BuiltInJson.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/content/LoadRequest.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Clock.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitPlayTween.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "startup/windows/Parameters.h"
#include "ui/widgets/layout/MVUIUtils.h"

using Engine::Node;
using Engine::Resources;
using Engine::Routine;
using Engine::Sprite;
using Engine::Table;

namespace {

constexpr float kLoadingDesignHeight = 750, kLoadingDesignAspect = 1334 / kLoadingDesignHeight;

float NumberIn(const Table& table, std::string_view key) {
  const Engine::Value& value = table.Get(key);
  if (const auto whole = value.AsInt64()) return static_cast<float>(*whole);
  return value.AsFloat().value_or(0);
}

}  // namespace

// ---- The screen ----

void LoadingView::view_init(const Table&) {
  s_ProgressValue = 0;
  play_tween = GetNode().Get<Engine::KitPlayTween>();
  _progressUpdateInterval = 1.0f / static_cast<float>(Engine::Clock::TargetFrameRate());
  m_ui_container.Prepare({"loading_progress_bar", "loading_lb", "window_bg_root", "bg_icon_1", "bg_icon_2", "logo_icon",
                          "fg_sp", "thumb"});
  m_bar = FindNode("loading_progress_bar");
  MVUIUtils::SetSlider(m_bar, 0);
  const Engine::Screen& screen = Engine::Screen::current;
  ShowBackground(static_cast<float>(screen.width) / static_cast<float>(screen.height));
  ShowLogo();
  m_window_depth = Const::LAYER_BASIC + 75;
  GetNode().SetActive(true);
  SetLabel("info_root/info_lb", GetRandomLoginLoadingDesc().value_or(""));
  m_tip_label.clear();
}

Engine::Image* LoadingView::FindImage(std::string_view path) {
  const Node* node = FindNode(path);
  return node ? node->Get<Engine::Image>() : nullptr;
}

// The picture covers the screen: a squarer screen scales its root, a wider one the picture itself.
void LoadingView::ShowBackground(float aspect) {
  if (Node* root = FindNode("window_bg_root"); root && aspect < kLoadingDesignAspect) {
    const float scale = kLoadingDesignAspect / aspect;
    root->SetLocalScale({scale, scale, scale});
  }
  bg_obj_1 = Resources::Load<Sprite>("texture/loading_bg");
  if (!bg_obj_1) ReportMissing("sprite", "texture/loading_bg");
  Engine::Image* image = FindImage("bg_icon_1");
  if (!image) return;
  image->SetSprite(bg_obj_1);
  if (std::exchange(bg_has_init, true)) return;

  Node& picture = image->GetNode();
  const float width = MVUIUtils::GetSize(&picture).x, screenWidth = aspect * kLoadingDesignHeight;
  if (width <= 0 || width >= screenWidth) return;
  const Engine::Vector3 scale = picture.LocalScale() * (screenWidth / width);
  picture.SetLocalScale({scale.x, scale.y, 1});
}

void LoadingView::ShowLogo() {
  const int32_t language = ConfigUtil::GetIntField(ConfigType::LanguageId);
  logo_obj = Resources::Load<Sprite>("texture/loading_logo_" + Engine::ToText(language));
  if (!logo_obj) logo_obj = Resources::Load<Sprite>("texture/loading_logo_0");
  if (!logo_obj) ReportMissing("sprite", "texture/loading_logo_0");
  if (Engine::Image* image = FindImage("logo_icon")) image->SetSprite(logo_obj);
}

Routine LoadingView::view_close(Table) {
  Resources::Unload(bg_obj_1);
  Resources::Unload(logo_obj);
  GetNode().SetActive(false);
  Engine::Destroy(std::exchange(mTrailEffect, nullptr));
  Engine::Destroy(std::exchange(mLogoEffect, nullptr));
  co_return;
}

// ---- Tips ----

JSONObject LoadingView::GetLoginLoadingJson() {
  const JSONObject tips = ReadBuiltInJson("Config/doc_loading_" + LoginModel::GetCurLanguageString());
  return tips ? tips : ReadBuiltInJson("Config/doc_loading_" + GetCurLanguageString(0));
}

std::optional<std::string> LoadingView::GetRandomLoginLoadingDesc() {
  const JSONObject tips = GetLoginLoadingJson();
  const int32_t count = JSONObject::IsObject(tips) ? tips.keys_count() : 0;
  if (count == 0) return std::nullopt;
  const JSONObject tip =
      count == 1 ? tips.GetListAt(0) : tips.GetField(Engine::ToText(Engine::Random::Shared().Below(1, count)));
  const JSONObject text = tip.GetField("name");
  return text.IsString() ? std::optional(text.str()) : std::nullopt;
}

// ---- Progress ----

Routine LoadingView::view_open(Table param) {
  view_check_progress(param);
  LoadProgressTrailEffect();
  co_return;
}

void LoadingView::view_check_progress(const Table& param) {
  m_invoke_param = param;
  m_start_time = Engine::Clock::AwakeTime();
  m_tip_label = Startup::TextOrEmpty(param, "tip_label");
  SetUpdateAssetInfo();
}

void LoadingView::SetProgress() {
  if (!m_invoke_param.Contains("progress")) return;
  const auto seconds = static_cast<float>(Engine::Clock::AwakeTime() - m_start_time);
  const float shown = std::min(NumberIn(m_invoke_param, "progress") + NumberIn(m_invoke_param, "rate") * seconds,
                               NumberIn(m_invoke_param, "max_progress"));
  if (!(shown > s_ProgressValue)) return;
  s_ProgressValue = shown;
  MVUIUtils::SetSlider(m_bar, shown);
}

void LoadingView::SetUpdateAssetInfo() {
  const bool isDownloading = m_invoke_param.Contains("loaded_size") || m_invoke_param.Contains("total_size");
  SetShown("loading_lb", isDownloading);
  if (!isDownloading) return;
  const float total = NumberIn(m_invoke_param, "total_size");
  const float percent = total > 0 ? NumberIn(m_invoke_param, "loaded_size") * 100 / total : 0;
  const std::string sizes = Const::IS_RELEASE ? "" : Startup::TextOrEmpty(m_invoke_param, "extra_info");
  SetLabel("loading_lb", m_tip_label + Engine::FormatNumber(percent, "N2") + "%" + sizes);
}

void LoadingView::ShowWait(const std::string& text) {
  SetShown("loading_lb", true);
  SetLabel("loading_lb", text);
}

// ---- Effects ----

Node* LoadingView::MakeEffect(std::string_view path, const Engine::Asset* original, std::string_view parentPath) {
  const auto* tree = dynamic_cast<const Engine::Template*>(original);
  if (!tree) ReportMissing("effect", path);
  Node* parent = FindNode(parentPath);
  if (!tree || !parent) return nullptr;
  Node* effect = Engine::Instantiate(*tree, parent);
  if (const Node* body = FindNode("body")) SetLayer(effect, body->Layer());
  return effect;
}

void LoadingView::LoadProgressTrailEffect() {
  constexpr std::string_view kPath = "animation/Eff_UI_LoadingLine_trail";
  if (mTrailEffect) return;
  mTrailEffect = MakeEffect(kPath, Resources::Load<Engine::Template>(kPath), "loading_progress_bar/thumb");
  if (mTrailEffect) mTrailEffect->SetLocalPosition({10, 0, 0});
}

void LoadingView::PlayLogoEffect() {
  static constexpr const char* kPath = "animation/Eff_UI_LoadingLogo_b";
  if (mLogoEffect) return mLogoEffect->SetActive(true);
  StartRoutine(LoadFromResourcesFolder(kPath, [this](Engine::Asset* original) {
    if (!mLogoEffect) mLogoEffect = MakeEffect(kPath, original, "body");
    if (const Node* logo = FindNode("logo_icon"); logo && mLogoEffect) mLogoEffect->SetPosition(logo->Position());
    SetLogoTexture();
  }));
}

void LoadingView::PlayLoadingEffect() {
  static constexpr const char* kPath = "animation/Eff_loading";
  if (mLoadingEffect) return mLoadingEffect->SetActive(true);
  StartRoutine(LoadFromResourcesFolder(kPath, [this](Engine::Asset* original) {
    if (!mLoadingEffect) mLoadingEffect = MakeEffect(kPath, original, "body");
  }));
}

void LoadingView::SetLogoTexture() {
  Sprite* sprite = mLogoEffect ? Resources::Load<Sprite>("texture/loading_logo_icon") : nullptr;
  if (!sprite) return;
  for (const char* name : {"logo_icon_a", "logo_icon_b"}) {
    const Node* part = GetTrans(mLogoEffect, name);
    if (auto* image = part ? part->Get<Engine::Image>() : nullptr) image->SetSprite(sprite);
  }
}

Routine LoadingView::LoadFromResourcesFolder(std::string path, Engine::Callback<void(Engine::Asset*)> callback) {
  const auto request = Resources::LoadLater(path);
  co_await request;
  callback(request->Result());
}
