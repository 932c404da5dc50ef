/*
 * Runs one dialogue line from request to close. ShowChat looks up the row, pauses the fight and
 * loads the panel if need be; ShowChatPanel lays the line out and loads the portrait, which slides
 * in before Update types the text. A tap goes through OnClickChatPanel, and CloseLine then clears
 * the line, raises the event that continues the timeline and runs the callback. curChatStatus
 * decides what Update and taps may do at each moment. The panel is kept for later lines, while
 * portrait, slide and voice are given back by ReleaseRes.
 */
#include "fightgame/client/story/ChatMgr.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "core/scene/TemplateParts.h"
#include "engine/canvas/Graphic.h"
#include "engine/controls/Button.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Characters.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/config/stage/ScriptingTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/SoundMgr.h"

namespace MavoGame {
namespace {

constexpr int32_t kTapSound = 400058;
constexpr float kSlideDistance = 200, kSlideSeconds = 0.2f;

using LineEvent = std::pair<int32_t, StatEvent>;
constexpr LineEvent kShownLines[] = {
    {101, Stat::DESTROY_BAR_DESTROY_SHOW}, {116, Stat::RPG3_BOSS_APPEAR}, {126, Stat::RPG2_BOSS_APPEAR}};
constexpr LineEvent kClosedLines[] = {
    {101, Stat::DESTROY_BAR_TALKING_1},
    {102, Stat::DESTROY_BAR_TALKING_2},
    {103, Stat::DESTROY_BAR_TALKING_3},
    {104, Stat::FIX_BAR_TALKING_1},
    {105, Stat::FIX_BAR_TALKING_2},
    {106, Stat::THREAT_CALL_PHONE_TALKING_1},
    {107, Stat::THREAT_CALL_PHONE_TALKING_2},
    {108, Stat::THREAT_CALL_PHONE_TALKING_3},
    {109, Stat::THREAT_CALL_PHONE_TALKING_4},
    {110, Stat::THREAT_CALL_PHONE_TALKING_5},
    {111, Stat::THREAT_TALKING_1},
    {112, Stat::THREAT_TALKING_2},
    {113, Stat::DESTROY_SUPERMARKET_TALKING_1},
    {114, Stat::DESTROY_SUPERMARKET_TALKING_2},
    {115, Stat::DESTROY_SUPERMARKET_TALKING_3},
    {116, Stat::RPG3_BOSS_TALKING},
    {117, Stat::FIX_SUPERMARKET_TALKING_1},
    {118, Stat::MOTOR_TALKING_1},
    {119, Stat::MOTOR_TALKING_2},
    {120, Stat::MOTOR_TALKING_3},
    {121, Stat::WAREHOUSE_MEETING_CALL_PHONE_TALKING_1},
    {122, Stat::WAREHOUSE_MEETING_CALL_PHONE_TALKING_2},
    {123, Stat::WAREHOUSE_MEETING_CALL_PHONE_TALKING_3},
    {124, Stat::WAREHOUSE_MEETING_CALL_PHONE_TALKING_4},
    {126, Stat::RPG2_BOSS_TALKING},
};

void ReportLine(std::span<const LineEvent> events, int32_t chatId) {
  for (const auto& [line, event] : events) {
    if (line == chatId) Stat::TrackFacebookEvent(event);
  }
}

Engine::Vector2 RowPosition(int32_t x, int32_t y) {
  return {static_cast<float>(x), static_cast<float>(y)};
}

}  // namespace

void ChatMgr::ShowChat(int32_t chatId, Engine::Callback<void()> closeCb) {
  // A callback still waiting from an earlier line is dropped here without being called.
  CloseCallBack = std::move(closeCb);
  m_isOfStage = TimelineManager::IsOfStage();
  // A close still pending for a line that was missing would otherwise shut the new line.
  m_missingLine.Cancel();
  const std::shared_ptr<ChatCsvData> row = FightTable<CsvChatCfg>(eAC_CsvChatCfg)->GetData(chatId);
  if (!row) {
    Engine::ReportMistake(Engine::Format("The dialogue table has no line {0}.", chatId));
    // Later, because the event that shows a line may pause its cutscene only after that.
    return m_missingLine.Start(0, {this, &ChatMgr::CloseLine});
  }
  FGLua::PauseOrResume(true, false);
  curChatData = row;
  ChatStr = FGDocmData::GetLabelByCfg(row->ChatStrIndex).value_or("");
  // PlaySpeed is in milliseconds for each unit of text: 50 gives 0.05 seconds. Values below 1 fall
  // back to 0.1, which also keeps Update from dividing by zero.
  CharInterval = row->PlaySpeed < 1 ? 0.1f : static_cast<float>(row->PlaySpeed) / 1000;
  // While the panel is still loading nothing more is started. OnPanelLoaded shows whatever
  // curChatData holds by then, so the latest request wins.
  if (PanelChat) {
    ShowChatPanel();
  } else if (!m_panelRes.IsLoading()) {
    m_panelRes.Load(PanelResId, [this] { OnPanelLoaded(); });
  }
  ReportLine(kShownLines, chatId);
}

void ChatMgr::OnPanelLoaded() {
  PanelChat = m_panelRes.Instantiate(FightScreens::Current().PanelRoot());
  if (!PanelChat && curChatData) {
    // Nobody could tap it, and the fight would stay paused.
    Engine::ReportMistake(Engine::Format("The dialogue panel, resource {0}, cannot be loaded.", PanelResId));
    return CloseLine();
  }
  // No panel and no line either: EndWithStage has cleared the line during the load, so nothing is
  // left to close.
  if (!PanelChat) return;
  PanelChat->SetLocalPosition({});
  CharacterRoot = PanelChat->Find("panel/dynamic");
  NameRoot = FindPart(CharacterRoot, "NameBG");
  NameText = FindPart(NameRoot, "NameText");
  ChatText = FindPart(CharacterRoot, "ChatText");
  EndEffect = FindPart(CharacterRoot, "EndEffect");
  if (Engine::Button* button = CharacterRoot ? CharacterRoot->Get<Engine::Button>() : nullptr) {
    button->clicked.Add(this, &ChatMgr::OnClickChatPanel);
  }
  FightScreens::Current().ReplaceFont(*PanelChat);
  ShowChatPanel();
}

void ChatMgr::ShowChatPanel() {
  const std::shared_ptr<ChatCsvData> row = curChatData;
  // The line can be gone when the panel arrives, because EndWithStage clears curChatData. The
  // fresh panel is then hidden.
  if (!row) return SetActiveSelf(PanelChat, false);
  ReleaseRes();
  // In Init, Update types nothing and a tap neither completes nor closes the line. This lasts
  // until the portrait has slid in.
  curChatStatus = ChatStrStatus::Init;
  SetActiveSelf(PanelChat, true);
  SetActiveSelf(EndEffect, false);
  SetActiveSelf(NameRoot, true);
  PlacePart(NameRoot, RowPosition(row->NamePosX, row->NamePosY));
  SetPartText(NameText, FGDocmData::GetLabelByCfg(row->NameStrIndex).value_or(""));
  SetPartText(ChatText, "");
  PlacePart(ChatText, RowPosition(row->ChatPosX, row->ChatPosY));
  curCharacterRes.Load(row->CharacterRes, [this] { OnCharacterLoad(); });
  // Has to come after ReleaseRes above, which sets the background music back to full volume.
  SoundMgr::Required().SetVolumn(SoundType::eBG, 0.5f);
}

void ChatMgr::OnCharacterLoad() {
  curCharacter = curCharacterRes.Instantiate(CharacterRoot);
  // Without a portrait there is no slide whose end could start the typing, so it starts at once.
  if (!curCharacter) return StartPlayChat();
  curCharacter->SetSiblingIndex(0);
  SetCharacterAlpha(0);
  m_slide = Engine::Tweens::Count(0, 1, kSlideSeconds, {this, &ChatMgr::SetCharacterAlpha});
  m_slide->OnComplete({this, &ChatMgr::StartPlayChat});
}

// One value from 0 to 1 drives both the fade and the slide. With AriseDir 0, a value of 0.25 puts
// the portrait 150 to the right of its place at a quarter of full opacity; another AriseDir starts
// from the left. At 1 the offset is 0.
void ChatMgr::SetCharacterAlpha(float value) {
  if (!curCharacter) return;
  if (auto* graphic = curCharacter->Get<Engine::Graphic>()) graphic->SetColour({1, 1, 1, value});
  const float offset = (1 - value) * (curChatData->AriseDir == 0 ? kSlideDistance : -kSlideDistance);
  PlacePart(curCharacter,
            RowPosition(curChatData->CharacterPosX, curChatData->CharacterPosY) + Engine::Vector2(offset, 0));
}

void ChatMgr::StartPlayChat() {
  CharDuration = 0;
  CurShowCharNum = 0;
  curChatStatus = ChatStrStatus::Growing;
  if (curChatData->SoundId != -1) curPlayingSoundId = SoundMgr::Required().PlaySound(curChatData->SoundId);
}

// The count is worked out afresh from the total time, so a long frame catches up by several units:
// at 0.1 seconds each, 0.5 seconds give 5.
void ChatMgr::Update(float, float fDTime) {
  if (curChatStatus != ChatStrStatus::Growing) return;
  CharDuration += fDTime;
  const int32_t count = std::max(Engine::ToInteger(CharDuration / CharInterval, INT32_MAX), 0);
  // Text is laid out again only when the count changes. An empty line also passes here while the
  // count is 0, and is finished once the count reaches 1.
  if (std::exchange(CurShowCharNum, count) == count) return;
  if (count >= Engine::UnitCount(ChatStr)) return OnChatShowFinished();
  // The rest is laid out too, but transparent, so that what has been typed never moves.
  const std::string typed(Engine::CutToUnits(ChatStr, count));
  // typed is the beginning of ChatStr, so its size in bytes is where the transparent rest starts,
  // even when characters take several bytes.
  SetPartText(ChatText, typed + "<color=#FFFFFF00>" + ChatStr.substr(typed.size()) + "</color>");
}

// Reached when the typing is done or when a tap cuts it short. The Full status stops Update and
// lets the next tap close the line.
void ChatMgr::OnChatShowFinished() {
  curChatStatus = ChatStrStatus::Full;
  SetPartText(ChatText, ChatStr);
  SetActiveSelf(EndEffect, true);
}

void ChatMgr::OnClickChatPanel() {
  SoundMgr::Required().PlaySound(kTapSound);
  if (curChatStatus == ChatStrStatus::Growing) return OnChatShowFinished();
  if (curChatStatus != ChatStrStatus::Full) return;
  // Comes before CloseLine, which may show the next line and so replace curChatData.
  ReportLine(kClosedLines, curChatData->Index);
  CloseLine();
}

// Also ends a line that the table lacks or whose panel cannot be loaded. Those paths report no
// closed-line event, since that is done by the tap.
void ChatMgr::CloseLine() {
  ReleaseRes();
  SetPartText(NameText, "");
  SetPartText(ChatText, "");
  SetActiveSelf(EndEffect, false);
  SetActiveSelf(NameRoot, false);
  curChatStatus = ChatStrStatus::Init;
  if (closePanelOnFinish) SetActiveSelf(PanelChat, false);
  // Taken out first: the timeline or the callback may show the next line, with a callback of its own.
  const Engine::Callback<void()> onClosed = std::exchange(CloseCallBack, nullptr);
  FG_EventSystemMgr::Instance()->DispatchEvent(FG_GameEvent::TimelineEvent, TimelineManager::kContinue);
  onClosed();
}

// Lines that were shown outside a stage are left alone. For the others the callback is dropped
// uncalled and no continue event is raised. Clearing curChatData also makes a panel that is still
// loading come up hidden.
void ChatMgr::EndWithStage() {
  if (!std::exchange(m_isOfStage, false)) return;
  m_missingLine.Cancel();
  ReleaseRes();
  SetActiveSelf(PanelChat, false);
  curChatData = nullptr;
  curChatStatus = ChatStrStatus::Init;
  CloseCallBack = nullptr;
  closePanelOnFinish = true;
}

// Can be called repeatedly, as each handle or id is emptied when it is used. The slide is killed
// first: it would go on moving the portrait, and its end would start the typing.
void ChatMgr::ReleaseRes() {
  if (m_slide) std::exchange(m_slide, nullptr)->Kill();
  Engine::Destroy(std::exchange(curCharacter, nullptr));
  curCharacterRes.Release();
  if (curPlayingSoundId != -1) SoundMgr::Required().Remove(std::exchange(curPlayingSoundId, -1));
  SoundMgr::Required().SetVolumn(SoundType::eBG, 1);
}

}  // namespace MavoGame
