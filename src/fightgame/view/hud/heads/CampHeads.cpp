// The part of UIPanelHead that serves the heads of camps: level, camp icon, stars and the camp's light.

#include <utility>

#include "assets/resources/ResMgr.h"
#include "base/runtime/CFrameTimeMgr.h"
#include "core/scene/TemplateParts.h"
#include "engine/canvas/Image.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/heads/UIPanelHead.h"
#include "ui/facade/canvas/Pictures.h"
#include "ui/root/paths/Searches.h"
#include "ui/widgets/groups/MVUIList.h"
#include "worldmap/looks/GlobalColor.h"

namespace MavoGame {
namespace {

constexpr int32_t kCampBackgroundTexture = 500;
// Counts from the start of the light to the start of the fade back. The rim needs 0.2 s to reach
// its intensity of 2, holds it for about 0.8 s, and then needs another 0.2 s to reach 0.
constexpr int32_t kRimMilliseconds = 1000;
constexpr float kRimFadeSeconds = 0.2f, kLitRimIntensity = 2;

Engine::Node* CampIconOf(Engine::Node& head) {
  return MVUI::FindTrans(&head, "campicon");
}

// A part without a sprite renderer is passed over silently; only a texture that fails to load is
// reported, with its id.
void LoadCampSprite(const Engine::Node* part, int32_t textureId) {
  auto* renderer = Hud::ComponentOf<Engine::SpriteRenderer>(part);
  if (renderer && !Hud::LoadTexture(renderer, textureId))
    Engine::ReportMistake("贴图id找不到:" + std::to_string(textureId));
}

// The callback gives the effect scale 1 under its new parent, whatever scale the asset brings.
void LoadCampEffect(const std::string& name, Engine::Node& parent) {
  const auto resetScale = [](const Engine::Value&, Engine::Node* effect) { Hud::SetScale(effect, 1); };
  ResMgr::LoadAsset("Effect", "3DUI/high/Effects/UI_Effect/" + name, resetScale, {}, &parent);
}

// Moves the rim intensity of each renderer's own material from its current value to `end`. Empty
// references and renderers without a material are skipped, so a list kept since an earlier call
// can be passed again.
void TweenRimIntensity(const UIPanelHead::Renderers& renderers, float end) {
  constexpr const char* kIntensity = "_SkillStateRimIntensity";
  for (Engine::Renderer* renderer : renderers) {
    const Engine::Ref<Engine::Material> material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) continue;
    Engine::Tweens::To<float>([=] { return material->GetFloat(kIntensity); },
                              [=](float value) { material->SetFloat(kIntensity, value); }, end, kRimFadeSeconds)
        ->SetTarget(material)
        ->SetEase(Engine::Ease::Linear)
        ->SetUnscaled();
  }
}

}  // namespace

void UIPanelHead::LoadCampBackground(Node& campHead) {
  LoadCampSprite(MVUI::FindTrans(&campHead, "BG"), kCampBackgroundTexture);
}

void UIPanelHead::SetLevel(Node& head, int32_t /*level*/, std::string_view levelStr) {
  SetPartText(MVUI::FindTrans(&head, "level"), levelStr);
}

void UIPanelHead::SetCampIcon(Node& head, int32_t iconId) {
  LoadCampSprite(CampIconOf(head), iconId);
}

// Tries both kinds of component, although SetCampIcon fills only a SpriteRenderer, so an icon
// drawn by an Image is freed as well. Remove calls this before it destroys the head.
void UIPanelHead::ResetCampIcon(Node& head) {
  const Node* icon = CampIconOf(head);
  Hud::UnloadTexture(Hud::ComponentOf<Engine::Image>(icon));
  Hud::UnloadTexture(Hud::ComponentOf<Engine::SpriteRenderer>(icon));
}

// Flips the sign of each part's x scale, so a second call undoes the first: 1 becomes -1, then 1
// again. It works on single parts, not on the head, which leaves the head's other children as they
// are.
void UIPanelHead::RevertCampIcon(Node& head) {
  for (Node* part : {head.Find("HP"), CampIconOf(head), MVUI::FindTrans(&head, "level")}) {
    if (part) part->SetLocalScale(Engine::Vector3::Scale(part->LocalScale(), {-1, 1, 1}));
  }
}

void UIPanelHead::ShowStarList(Node& head, bool bShow) {
  SetActiveSelf(MVUI::FindTrans(&head, "star_list"), bShow);
}

void UIPanelHead::SetStarList(Node& head, int32_t starNum, int32_t stageNum) {
  auto* list = Hud::ComponentOf<MVUIList>(MVUI::FindTrans(&head, "star_list"));
  // A negative count or a head without a list leaves the stars that are already there.
  if (starNum < 0 || stageNum < 0 || !list) return;
  const std::vector<int32_t> stages = GetStageListByStage(starNum, stageNum);
  const auto showStar = [this](Node* item, const Engine::Value& stage, int32_t) {
    MVUINew::SetIcon(GetStarIconName(stage.Get<int32_t>()), item, "star_icon_img");
  };
  list->AddItems("star_item", {stages.begin(), stages.end()}, {this, showStar});
  list->UpdateView();  // which replaces the earlier stars
}

std::vector<int32_t> UIPanelHead::GetStageListByStage(int32_t starNum, int32_t stageNum) const {
  std::vector<int32_t> stages;
  // With starNum 2 and stageNum 3 the result is 6, 6, 3, 0, 0. From starNum 5 on, all five are 6
  // and stageNum is not used.
  for (int32_t star = 0; star < HEAD_STAR_NUM; ++star) {
    stages.push_back(star < starNum ? HEAD_STAGE_NUM : star == starNum ? stageNum : 0);
  }
  return stages;
}

// Stage 3 gives "1284-3-0", so an icon of that form has to exist for each stage that can be shown.
std::string UIPanelHead::GetStarIconName(int32_t stage) const {
  return "1284-" + std::to_string(stage) + "-0";
}

void UIPanelHead::SetCampEffect(Node& head, Node* ent, int32_t camp) {
  Node* icon = CampIconOf(head);
  // Without an icon nothing plays, not even on the model; without `ent` only the effect at the
  // icon does.
  if (!icon) return;
  LoadCampEffect("eff_ui_hero_camp_active", *icon);
  if (!ent) return;
  // Only skinned meshes below `ent` get the rim light. Its other renderers stay unchanged.
  const auto skins = ent->GetAllBelow<Engine::SkinnedMeshRenderer>();
  CoFresnel({skins.begin(), skins.end()}, camp);
  LoadCampEffect("eff_ui_hero_camp_rpg_" + std::to_string(camp), *ent);
}

// Starts colour and intensity together, and a timer later starts both fades back. The callback
// copies the renderer list because the caller's list may be gone by then; SetCampEffect passes a
// temporary one.
void UIPanelHead::CoFresnel(const Renderers& _renders, int32_t camp) {
  TweenLight(_renders, camp);
  TweenRimIntensity(_renders, kLitRimIntensity);
  const auto fade = [this, _renders, camp] {
    TweenNormal(_renders, camp);
    TweenRimIntensity(_renders, 0);
  };
  CFrameTimeMgr::CreateInstance(true)->RegisterEvent(kRimMilliseconds, {this, fade});
}

void UIPanelHead::TweenLight(const Renderers& _renders, int32_t camp) {
  TweenCampColours(_renders, camp, true);
}

void UIPanelHead::TweenNormal(const Renderers& _renders, int32_t camp) {
  TweenCampColours(_renders, camp, false);
}

void UIPanelHead::TweenCampColours(const Renderers& renderers, int32_t camp, bool isLit) {
  // The panel has one list of colour tweens, so a new fade first stops those of the previous one.
  // Otherwise the fade to the bright colour and the fade back could write the same rim at once.
  for (const Engine::TweenHandle& tween : std::exchange(m_color_tweener, {})) tween->Kill();
  const auto start = isLit ? &GlobalColor::TweenSingleCampLight : &GlobalColor::TweenSingleCampDefault;
  for (Engine::Renderer* renderer : renderers) {
    // Only tweens that really started are stored, so the loop that kills them needs no null check.
    if (Engine::TweenHandle tween = renderer ? start(*renderer, camp, {}) : nullptr) m_color_tweener.push_back(tween);
  }
}

}  // namespace MavoGame
