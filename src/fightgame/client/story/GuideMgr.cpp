/*
 * Runs the two tutorial pointers as separate state machines. A pointing guide is a shared object
 * in m_guide that ends by tap or timeout in OnClickGuide, then lives on in a timer while its
 * closing animation plays. The forced guide has one view that is loaded once and reused; its text,
 * place and callback are members, so a request made during the load is picked up when the view
 * arrives. Its end runs the callback, decides whether the fight resumes and then takes the next
 * hero from the queue.
 */
#include "fightgame/client/story/GuideMgr.h"

#include <algorithm>

#include "base/runtime/FG_EventSystemMgr.h"
#include "core/scene/TemplateParts.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Button.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/render/Material.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/config/show/TextTables.h"
#include "framework/config/stage/ScriptingTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "ui/root/paths/Searches.h"

namespace MavoGame {
namespace {

constexpr int32_t kClosingMs = 5000;

// Timelines 1015 and 1016 are the variants of 1013 and 1014, and count as those.
struct GuideEvent {
  int32_t timelineId, eventId;
  StatEvent statistic;
};
constexpr GuideEvent kShownGuides[] = {{1005, 4, Stat::VIDEO3_SHOT3_BUILDINGS},
                                       {1014, 17, Stat::SHOW_BARRIER},
                                       {1014, 19, Stat::WAREHOUSE_MIST_DISAPPEAR}};
// A pair may stand here more than once, and each of its rows is reported: closing event 6 of
// timeline 1013 sends both FIX_BAR_CLICK_FIX_BUTTON_2 and PLAY_END.
constexpr GuideEvent kClosedGuides[] = {
    {1006, 3, Stat::DESTROY_BAR_CLICK_BAR},
    {1006, 4, Stat::DESTROY_BAR_CLICK_ATTACK_BUTTON_1},
    {1006, 5, Stat::DESTROY_BAR_CLICK_ATTACK_BUTTON_2},
    {1013, 4, Stat::FIX_BAR_CLICK_BAR},
    {1013, 5, Stat::FIX_BAR_CLICK_FIX_BUTTON_1},
    {1013, 6, Stat::FIX_BAR_CLICK_FIX_BUTTON_2},
    {1013, 6, Stat::PLAY_END},
    {1013, 22, Stat::DESTROY_SUPERMARKET_CLICK_BUILDING},
    {1013, 23, Stat::CLICK_SUPERMARKET_ATTACK_BUTTON_1},
    {1013, 26, Stat::CLICK_SUPERMARKET_ATTACK_BUTTON_2},
    {1014, 17, Stat::CLICK_BARRIER},
    {1014, 18, Stat::CLICK_BARRIER_BUBBLE},
    {1014, 19, Stat::CLICK_WAREHOUSE_MEETING_BUBBLE},
};

void ReportGuide(std::span<const GuideEvent> events, int32_t timelineId, int32_t eventId) {
  // 1015 becomes 1013 and 1016 becomes 1014.
  if (timelineId == 1015 || timelineId == 1016) timelineId -= 2;
  for (const GuideEvent& event : events) {
    if (event.timelineId != timelineId || event.eventId != eventId) continue;
    Stat::TrackFacebookEvent(event.statistic);
    if (Client* client = Client::Inst(); client && event.statistic == Stat::CLICK_WAREHOUSE_MEETING_BUBBLE) {
      Stat::IsBTest() ? client->StatBWareHouseTimelineEvent() : client->StatAWareHouseTimelineEvent();
    }
  }
}

// Map 3 goes by the count, whichever hero it is, and maps 5 and 6 go by the hero, whatever the
// count. Other combinations report nothing.
void ReportForcedSkill(int32_t mapId, int32_t heroType, int32_t times) {
  if (mapId == 3 && times == 1) Stat::TrackFacebookEvent(Stat::RPG_RELEASE_ENERGY);
  if (mapId == 3 && times == 2) Stat::TrackFacebookEvent(Stat::RPG_ENERGY_FULL_2);
  if (mapId == 5 && heroType == 32) Stat::TrackFacebookEvent(Stat::RPG2_CURE_ENERGY_FULL);
  if (mapId == 6 && heroType == 2) Stat::TrackFacebookEvent(Stat::RPG3_WILL_ENERGY_FULL);
}

void PlayGuideState(const Engine::Node* view, std::string_view state) {
  if (Engine::Animator* animator = view ? view->GetBelow<Engine::Animator>() : nullptr) animator->Play(state);
}

// By how much a part has to be moved to lie on the screen, in units of its canvas.
Engine::Vector2 WayOntoScreen(const Engine::Canvas& canvas, const Engine::Node& part) {
  const Engine::Rectangle screen = canvas.Root().GetNode().Rect()->Rect(), own = canvas.RectangleOf(part);
  // On a screen from 0 to 100, a part from -20 to 30 gives 20, and one from 90 to 120 gives -20. A
  // part wider than the screen gets both terms: from -10 to 110 they add up to 0, and it stays.
  const auto along = [](float least, float most, float ownLeast, float ownMost) {
    return std::max(least - ownLeast, 0.0f) + std::min(most - ownMost, 0.0f);
  };
  return {along(screen.x, screen.Max().x, own.x, own.Max().x), along(screen.y, screen.Max().y, own.y, own.Max().y)};
}

// Puts the words beside a button at their place, or on its other side when the screen ends there.
void PlaceOnScreen(Engine::Node& words, Engine::Vector2 place) {
  PlacePart(&words, place);
  const Engine::Canvas* canvas = Engine::Canvas::Of(words);
  if (!canvas) return;
  // Only a vertical overflow changes the side: a place of (0, 80) becomes (0, -80).
  if (WayOntoScreen(*canvas, words).y != 0) PlacePart(&words, {place.x, -place.y});
  const Engine::Node& root = canvas->Root().GetNode();
  // Moves what still sticks out back onto the screen. The world position of the canvas origin is
  // subtracted, because the way is a distance and not a point.
  words.SetPosition(words.Position() + root.ToWorld(WayOntoScreen(*canvas, words)) - root.ToWorld({}));
}

void LogMissingGuide(int32_t resId) {
  Engine::ReportMistake(Engine::Format("The guide, resource {0}, cannot be loaded.", resId));
}

}  // namespace

void GuideMgr::Init() {
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::StartGame, {this, &GuideMgr::OnStartGame});
}

void GuideMgr::OnStartGame(const Engine::Value& para) {
  const std::optional<int32_t> bareId = para.AsInt32();  // story graphs send the map's id alone
  curMapId = bareId ? *bareId : Engine::Conversion<StartGamePara>::From(para).m_sceneId;
  curMapSkillGuideData = FightTable<CsvSkillGuideCfg>(eAC_CsvSkillGuideCfg)->GetData(curMapId);
  // Counts start again with each stage, so a hero's first guide there is the table's number 1.
  m_shownGuides.Clear();
}

// ---- The pointing guide ----

void GuideMgr::ShowGuideBtn(int32_t resId, Engine::Vector2 screenPos, int32_t timelineId, int32_t timelineEventId) {
  // The earlier guide goes first, together with its timeout, which would otherwise end the new
  // guide too early.
  CloseGuide();
  ReportGuide(kShownGuides, timelineId, timelineEventId);
  // m_guide must be set before Load, because the callback may come inside that call and takes the
  // guide from there. A guide that is dropped while it loads dies with its request, so a late
  // answer does not reach its successor.
  const auto guide = m_guide = std::make_shared<PointingGuide>();
  guide->timelineId = timelineId;
  guide->timelineEventId = timelineEventId;
  guide->isOfStage = TimelineManager::IsOfStage();
  guide->resource.Load(resId, [=, this] { OnGuideLoaded(resId, screenPos); });
}

void GuideMgr::OnGuideLoaded(int32_t resId, Engine::Vector2 screenPos) {
  const std::shared_ptr<PointingGuide> guide = m_guide;
  Engine::Node* view = guide->GuideView = guide->resource.Instantiate(FightScreens::Current().TimelineRoot());
  if (!view) {
    // Nobody could tap it, and the timeline would wait for ever.
    LogMissingGuide(resId);
    // Ends it as a tap would, statistics included, but through the timer, since this may still be
    // running inside ShowGuideBtn.
    return guide->timeOut.Start(0, {this, &GuideMgr::OnClickGuide});
  }
  PlayGuideState(view, "Open");
  PlacePart(MVUI::FindTrans(view, "PosRoot"), screenPos);
  const Engine::Node* mask = MVUI::FindTrans(view, "Mask");
  if (const Engine::Image* image = mask ? mask->Get<Engine::Image>() : nullptr; image && image->GetMaterial()) {
    image->GetMaterial()->SetVector("_Center", {screenPos.x, screenPos.y, 0, 0});
    image->GetMaterial()->SetFloat("_Slider", 120);
  }
  if (Engine::Node* target = MVUI::FindTrans(view, "ClickEventNode")) {
    // A guide stays on view while it closes; a tap on it then must not close the next one.
    FightScreens::Current().SetClickListener(*target, [this, weak = std::weak_ptr(guide)] {
      // The pointer is weak because the guide's destructor destroys this very view: a strong one
      // in the view's listener would keep the guide alive. If both sides are null the test passes,
      // and OnClickGuide returns at once.
      if (weak.lock() == m_guide) OnClickGuide();
    });
  }
  SetActiveSelf(MVUI::FindTrans(view, "TempFuncRoot"), Client::Inst() && Client::Inst()->isTestMode);
  // Without a row there is no time limit, and the guide waits for its tap.
  if (const auto row = FightTable<CsvGuideCfg>(eAC_CsvGuideCfg)->GetData(resId)) {
    guide->timeOut.Start(row->DestroyTime, {this, &GuideMgr::OnClickGuide});
  }
}

void GuideMgr::OnClickGuide() {
  if (!m_guide) return;
  // Reported before CloseGuide, which empties m_guide and with it the ids of the timeline and the
  // event.
  ReportGuide(kClosedGuides, m_guide->timelineId, m_guide->timelineEventId);
  CloseGuide();
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEvent, TimelineManager::kContinue);
}

void GuideMgr::CloseGuide() {
  const std::shared_ptr<PointingGuide> guide = std::exchange(m_guide, nullptr);
  if (!guide) return;
  guide->timeOut.Cancel();
  // A guide without a view has nothing to animate; the local pointer is its last owner, so it is
  // destroyed on return.
  if (!guide->GuideView) return;
  PlayGuideState(guide->GuideView, "Close");
  // Only a weak pointer, so that EndWithStage can reach the view during the closing time without
  // prolonging the guide's life.
  m_closingGuide = guide;
  // The timer keeps it until then, or until the start of a stage clears the timers.
  CFrameTimeMgr::CreateInstance(true)->RegisterEvent(kClosingMs, [guide] {});
}

// Release demands a ResourceFactory, so it is called only while there is one; a guide may outlive
// it at the program's end.
GuideMgr::PointingGuide::~PointingGuide() {
  Engine::Destroy(GuideView);
  if (ResourceFactory::Instance()) resource.Release();
}

// ---- The forced guide ----

void GuideMgr::CheckShowSkillGuide(int32_t heroType) {
  // A room doesn't wait for a player who reads. The rows may still be those of an earlier stage, too.
  const GameServerManager& server = *GameServerManager::Instance();
  if (!curMapSkillGuideData || (server.IsRunning() && !server.m_bPve)) return;
  // While one guide is shown, other heroes wait in the order in which they became ready, each at
  // most once.
  if (m_isForcing) {
    if (!std::ranges::count(m_readyHeroTypes, heroType)) m_readyHeroTypes.push_back(heroType);
    return;
  }
  // With one guide already shown to this hero, times is 2 and the row for 2 is looked up. The
  // count is stored only when that row exists, so a missing one leaves it at 1.
  const int32_t times = m_shownGuides[heroType] + 1;
  const std::shared_ptr<SkillGuideSingleData> row = curMapSkillGuideData->GetSingleData(heroType, times);
  if (!row) return;
  m_shownGuides[heroType] = times;
  const Engine::Vector3 position = FightScreens::Current().GetSkillWorldPos(heroType);
  FGLua::PauseOrResume(true, row->StopAll);
  FightScreens::Current().OnShowForceGuide();
  // The map, hero and number are captured by value, so the report names the guide that was shown
  // even if the members change before the tap.
  ShowForceGuide(position, FGDocmData::GetLabelByCfg(row->TextID).value_or(""), [mapId = curMapId, heroType, times] {
    FightScreens::Current().UseSkillByHero(heroType);
    ReportForcedSkill(mapId, heroType, times);
  });
  // Has to follow ShowForceGuide, which resets it to 0. OnEnergyLost compares with it, to hide the
  // guide of this hero alone.
  curGuideHeroType = heroType;
}

void GuideMgr::ShowNextSkillGuide() {
  // A hero without a further row shows nothing and leaves m_isForcing false, so the loop goes on
  // to the next until a guide appears or the queue is empty.
  while (!m_isForcing && !m_readyHeroTypes.empty()) {
    const int32_t heroType = m_readyHeroTypes.front();
    m_readyHeroTypes.erase(m_readyHeroTypes.begin());
    CheckShowSkillGuide(heroType);
  }
}

void GuideMgr::ShowForceGuide(Engine::Vector3 worldPos, std::string tips, Engine::Callback<void()> closeCb) {
  CloseCallBack = std::move(closeCb);
  ForceGuideTips = std::move(tips);
  ForceGuideWorldPos = worldPos;
  m_isForcing = true;
  m_isForceOfStage = TimelineManager::IsOfStage();
  curGuideHeroType = 0;
  if (ForceGuideView) return SetForceGuideInfo();
  // A load under way is not started again: its end shows the newest position, text and callback
  // from the members.
  if (!ForceGuideRes.IsLoading()) ForceGuideRes.Load(kForceGuideResId, [this] { OnForceGuideLoaded(); });
}

void GuideMgr::OnForceGuideLoaded() {
  ForceGuideView = ForceGuideRes.Instantiate(FightScreens::Current().TimelineRoot());
  if (!ForceGuideView) {
    LogMissingGuide(kForceGuideResId);
    // Acts as if the player had tapped, since the fight would otherwise stay paused. As the load
    // has ended, the next forced guide tries it again.
    return m_isForcing ? PerformForceGuide() : void();
  }
  FightScreens::Current().ReplaceFont(*ForceGuideView);
  const Engine::Node* pointer = ForceGuideView->Find("PosRoot");
  if (Engine::Button* button = pointer ? pointer->Get<Engine::Button>() : nullptr) {
    button->clicked.Add(this, &GuideMgr::PerformForceGuide);
  }
  const Engine::Node* tips = FindPart(ForceGuideView, "PosRoot/Tips");
  // Kept before the words are ever moved. Each showing starts from this place, so a flip made for
  // one button does not carry over to the next.
  m_tipsPlace = tips && tips->Rect() ? tips->Rect()->AnchoredPosition() : Engine::Vector2();
  SetForceGuideInfo();
}

void GuideMgr::SetForceGuideInfo() {
  // The guide may have been given up by EndWithStage while its view was still loading.
  if (!m_isForcing) return SetActiveSelf(ForceGuideView, false);
  ForceGuideView->SetSiblingIndex(-1);
  ForceGuideView->SetActive(true);
  Engine::Node* pointer = FindPart(ForceGuideView, "PosRoot");
  if (pointer) pointer->SetPosition(ForceGuideWorldPos);
  Engine::Node* tips = FindPart(pointer, "Tips");
  SetActiveSelf(tips, !ForceGuideTips.empty());
  SetPartText(FindPart(tips, "TipText"), ForceGuideTips);
  // Comes last, because it measures where the words lie, and that depends on the pointer's new
  // position.
  if (tips && tips->Rect()) PlaceOnScreen(*tips, m_tipsPlace);
}

void GuideMgr::PerformForceGuide() {
  // Hidden first: using the skill empties the energy, which hides the guide again.
  SetActiveSelf(ForceGuideView, false);
  // Cleared before the callback, which may itself ask for a new forced guide. CloseCallBack is
  // emptied for the same reason: a function set during the call must survive it.
  m_isForcing = false;
  Engine::Guarded(std::exchange(CloseCallBack, nullptr));
  // The last blow of a wave may have filled the energy and begun a cutscene, which resumes the fight at its end, or at
  // that of its closing line.
  const TimelineManager* timelines = TimelineManager::Instance();
  const ChatMgr* chat = ChatMgr::Instance();
  FGLua::PauseOrResume((timelines && timelines->PausesFight()) || (chat && chat->PausesFight()), false);
  // After the decision about the pause, so that the next guide's own pause is not undone by it.
  ShowNextSkillGuide();
}

void GuideMgr::HideForceGuide() {
  if (ForceGuideView && ForceGuideView->IsActive()) PerformForceGuide();
}

void GuideMgr::OnEnergyLost(int32_t heroType) {
  // Taken from the queue first: hiding the guide shows the next one, which could otherwise be for
  // this hero, whose energy is gone.
  std::erase(m_readyHeroTypes, heroType);
  if (heroType == curGuideHeroType) HideForceGuide();
}

void GuideMgr::EndWithStage() {
  if (m_guide && m_guide->isOfStage) {
    // No kContinue is sent here, unlike after a tap. Dropping the guide destroys its view at once,
    // without the closing animation.
    m_guide->timeOut.Cancel();
    m_guide = nullptr;
  }
  if (const auto closing = m_closingGuide.lock(); closing && closing->isOfStage) Engine::Destroy(closing->GuideView);
  if (!m_isForceOfStage) return;
  m_readyHeroTypes.clear();
  // Dropped without being called, so no skill is used in a stage that is being left. The view is
  // only hidden and serves the next stage.
  CloseCallBack = nullptr;
  m_isForcing = m_isForceOfStage = false;
  SetActiveSelf(ForceGuideView, false);
}

}  // namespace MavoGame
