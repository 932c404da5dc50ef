/*
 * Drives two loading displays, a full cover with background pictures and a bar that follows the
 * loading progress. The cover keeps the map id and the choice of background that were set
 * beforehand, and InitData turns them into pictures. For the bar, LoadingMoudle regularly reports
 * the local progress, in a PvE fight directly to GameServerManager and otherwise through
 * BattleNetRunTime. What SetSilderProcess receives becomes the target towards which UIPanelLoading
 * moves the bar frame by frame.
 */
#include "fightgame/view/screens/LoadingScreens.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "assets/audio/SoundManager.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/device/Clock.h"
#include "engine/device/Log.h"
#include "engine/media/AudioSource.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/view/widgets/UIItem.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/resources/TextureMgr.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

constexpr float kLoadingBarSpeed = 3;  // the part of the remaining gap that a second closes

// The node is switched on by the callback handed to LoadSprite and not here, so a side that
// HideBackground has hidden stays hidden until that callback runs.
void LoadBackgroundPicture(Engine::Image& image, std::string_view atlas, std::string_view sprite) {
  TextureMgr::Required().LoadSprite(image, atlas, sprite, {&image, [&image] { image.GetNode().SetActive(true); }});
}

}  // namespace

UIPanelResInit* UIPanelResInit::Create() {
  Engine::Node* node = Engine::Scene::Find("panel_init");
  if (!node) return OfClient();  // which is hidden, and so cannot be found again
  auto* screen = node->GetOrAdd<UIPanelResInit>();
  screen->Init();
  screen->ShowPanel(true);
  screen->ShowPanel(false);
  return screen;
}

UIPanelResInit* UIPanelResInit::OfClient() {
  const Client* client = Client::Inst();
  // The cast also gives null when the client holds no such screen, so callers need a single check
  // for both cases.
  return client ? dynamic_cast<UIPanelResInit*>(client->m_uiResInit.Get()) : nullptr;
}

void UIPanelResInit::Init() {
  UIBase::Init();
  if (m_panel) m_panel->SetActive(true);
  FindParts({{"panel/dynamic/bottom/text_pct", m_text},
             {"panel/dynamic/bottom/slider", m_slider},
             {"panel/static/BG1", BG1},
             {"panel/static/BG2", BG2},
             {"panel/dynamic/title_pct", m_title_text}});
  Listen();
}

void UIPanelResInit::Listen() {
  FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::ExitFightGame, {this, &UIPanelResInit::OnExitFightGame});
}

// Names the same object and method as Listen, so that the bus drops this listener and does not
// call a destroyed screen.
void UIPanelResInit::AtDestruction() {
  FG_EventSystemMgr::Instance()->RemoveListener(FG_GameEvent::ExitFightGame, {this, &UIPanelResInit::OnExitFightGame});
}

void UIPanelResInit::InitData() {
  UIBase::InitData();
  Listen();  // a reload empties the event bus, and this screen outlives it
  // Has to come before SetBG, which may return early or skip a side; the picture of the previous
  // map would then stay visible.
  HideBackground();
  SetBG(curMapId);
  if (auto* sound = m_panel ? m_panel->Get<Engine::AudioSource>() : nullptr)
    sound->SetEnabled(SoundManager::IsSoundOn());
}

void UIPanelResInit::UnInitData() {
  HideBackground();
}

void UIPanelResInit::HideBackground() {
  for (Engine::Image* image : Backgrounds()) {
    if (image) image->GetNode().SetActive(false);
  }
}

void UIPanelResInit::SetBG(int32_t sceneId) {
  const auto map = FightTable<CsvMapCfg>(eAC_CsvMapCfg)->GetMapInfoCSV(sceneId);
  if (!map || !TextureMgr::Instance()) return;
  const auto images = Backgrounds();
  // The shorter of the two lists decides: a map row with one entry in LoadingBG fills BG1 alone. A
  // third entry would have no image and is ignored.
  for (size_t side = 0; side < std::min(images.size(), map->LoadingBG.size()); ++side) {
    if (!images[side]) continue;
    // Any index other than 1 takes the stored names, the left sprite for side 0 and the right one
    // for side 1.
    if (m_bg_index != kBackgroundOfMap) {
      LoadBackgroundPicture(*images[side], m_atlas_name, side == 0 ? m_left_sprite_name : m_right_sprite_name);
    } else if (const auto texture = FightTable<CsvTextureCfg>(eAC_CsvTextureCfg)->GetData(map->LoadingBG[side])) {
      LoadBackgroundPicture(*images[side], texture->AtlasName, texture->SpriteName);
    }
  }
}

// Only stores the choice. The next SetBG applies it, and it stays in force for later maps until
// the index is set back to 1.
void UIPanelResInit::SetNewBgParam(int32_t index, std::string atlas_name, std::string left_sprite_name,
                                   std::string right_sprite_name) {
  m_bg_index = index;
  m_atlas_name = std::move(atlas_name);
  m_left_sprite_name = std::move(left_sprite_name);
  m_right_sprite_name = std::move(right_sprite_name);
}

void UIPanelResInit::SetText(std::string_view value) {
  UIItem::SetText(m_text, value);
}

void UIPanelResInit::SetTitleText(std::string_view value) {
  UIItem::SetText(m_title_text, value);
}

void UIPanelResInit::SetProgress(float value) {
  if (!m_slider) return;
  m_slider->GetNode().SetActive(true);
  m_slider->SetValue(value);
}

void UIPanelResInit::OnExitFightGame(const Engine::Value&) {
  for (Engine::Image* image : Backgrounds()) {
    if (image && TextureMgr::Instance()) TextureMgr::Instance()->UnloadSprite(*image);
  }
}

void UIPanelLoading::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/ProcessSlider", m_sldprocess1}, {"panel/dynamic/ProcessText", processText}});
  CurProcess = TargetProcess = 0;
}

void UIPanelLoading::UnInitData() {
  UIBase::UnInitData();
  Engine::Log::Error("UnInitData");
  // Both values are reset together. With the old target left in place, the bar would climb towards
  // it again at the next show.
  CurProcess = TargetProcess = 0;
  SetText("");
  if (m_sldprocess1) m_sldprocess1->SetValue(0);
}

void UIPanelLoading::SetText(std::string_view text) {
  UIItem::SetText(processText, text);
}

void UIPanelLoading::OnFrame() {
  // The step is a share of the remaining gap, so the bar slows down as it gets near: from 0.2
  // towards 0.8, a frame of 0.02 seconds adds 0.02 * 0.6 * 3 = 0.036. A target below the current
  // value moves nothing.
  if (CurProcess < TargetProcess)
    CurProcess += Engine::Clock::Delta() * (TargetProcess - CurProcess) * kLoadingBarSpeed;
  // The negated comparison also catches NaN, which an infinite target gives in a frame of length
  // 0; a plain "greater than 1" would let it through to the slider.
  if (!(CurProcess <= 1)) CurProcess = 1;  // a peer's progress may be infinite
  if (m_sldprocess1) m_sldprocess1->SetValue(CurProcess);
  // Rounds down, so 0.996 still reads 99% and 100% appears only when the bar is full.
  SetText(Engine::Format("预加载数据:{0}%", Engine::ToInteger(std::floor(CurProcess * 100))));
}

void LoadingMoudle::UpdateUI(float fTime, float fDTime) {
  Widget::UpdateUI(fTime, fDTime);
  if (IsShow()) HandelLoadingProcess();
}

void LoadingMoudle::HandelLoadingProcess() {
  // Counts updates and not seconds, since fDTime is not used: 0.1 falls to 0.068, 0.036, 0.004
  // and, at the fourth update, to -0.028, which lets the report through and restarts the count.
  m_loadedSendedTime -= kCountdownStep;
  if (m_loadedSendedTime > 0) return;
  m_loadedSendedTime = kReportInterval;
  GameServerManager& server = *GameServerManager::Instance();
  // RoundBegin itself still reports; only later states stop it. The countdown has been restarted
  // by now, so the state too is looked at only every fourth update.
  if (server.GetGameInitState() > static_cast<uint16_t>(GameServerState::RoundBegin)) return;

  const auto message = std::make_shared<FspPlayerLoadingProcess>();
  if (FightStage* stage = server.Stage()) {
    message->InitMasterMsg(*stage, SceneMgr::Required().GetMapLoadProcess().fPercent);
  }
  if (FGLua::bPve) {
    // A PvE fight hands the message to the server object directly and needs no connection for it.
    server.Receive(*message);
  } else {
    BattleNetRunTime::Required().SendMessage(message);
  }
}

void LoadingMoudle::SetSilderProcess(int32_t, float process) {
  // Moves only the target; the visible bar and its percentage follow in UIPanelLoading::OnFrame.
  if (m_ui) m_ui->SetProSlider(process);
}

void LoadingMoudle::SetSliderText(std::string_view str) {
  if (m_ui) m_ui->SetText(str);
}

}  // namespace MavoGame
