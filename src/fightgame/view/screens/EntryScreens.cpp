/*
 * Wires the buttons of the entry menu and of the room lobby to what they start. Each panel finds
 * its parts by path in Init and binds the clicks. The menu's clicks act at once, while the lobby's
 * go through callbacks that RoomModule sets on its screen and end in a message to BattleNetRunTime
 * or in closing the panel. The actor id in CMasterData tells the server who joins a room and who
 * is ready.
 */
#include "fightgame/view/screens/EntryScreens.h"

#include <memory>

#include "engine/controls/Button.h"
#include "engine/controls/InputField.h"
#include "engine/device/Log.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/connection/BattleNetRunTime.h"
#include "fightgame/sim/creatures/CMasterData.h"
#include "fightgame/sim/frames/Messages.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "framework/runtime/bridge/StartGamePara.h"

namespace MavoGame {
namespace {

constexpr int32_t kProvisionalActorId = 9999999;

// Read afresh at each call, so a message carries the id that CMasterData holds at that moment.
int32_t ActorIdOfPlayer() {
  return CMasterData::CreateInstance(false)->GetPropNum(CREATURE_PROPID_ACTORID);
}

}  // namespace

void UIPanelMain::Init() {
  UIBase::Init();
  FindParts({{"panel/dynamic/BG/Btn_GameStart", btnGameStart},
             {"panel/dynamic/Btn_RoomBtn", btnOpenRoom},
             {"panel/dynamic/BG/Btn_SelectHero", btnSelectHero}});
  BindClick(btnGameStart, {this, &UIPanelMain::OnClickGameStart});
  BindClick(btnOpenRoom, {this, &UIPanelMain::OnClickOpenRoom});
  BindClick(btnSelectHero, {this, &UIPanelMain::OnClickSelectHero});
}

void UIPanelMain::OnClickGameStart() {
  StartGamePara::Dispatch(0);
}

void UIPanelMain::OnClickOpenRoom() {
  LayoutMgr::Required().OpenPanel(eLM_PanelRoom);
}

void UIPanelMain::OnClickSelectHero() {
  LayoutMgr::Required().OpenPanel(eLM_PanelHeroSelect);
}

void MainModule::Init() {
  ScreenModule::Init();
  // Only an id of 0 is replaced; one that was set earlier stays. Without this the join and ready
  // messages could name player 0.
  if (ActorIdOfPlayer() == 0) CMasterData::Required().SetPropNum(CREATURE_PROPID_ACTORID, kProvisionalActorId);
}

void UIPanelRoom::Init() {
  UIBase::Init();
  FindParts({{"panel/BtnClose", BtnClose},
             {"panel/BtnCreateRoom", BtnCreateRoom},
             {"panel/BtnEnterRoom", BtnEnterRoom},
             {"panel/BtnEnterGame", BtnEnterGame},
             {"panel/InputRoomNum", inputField}});
  // The four handlers only forward to the callbacks and read them at the click, so RoomModule can
  // set these after the binding.
  BindClick(BtnClose, {this, &UIPanelRoom::OnClickCloseBtn});
  BindClick(BtnCreateRoom, {this, &UIPanelRoom::OnClickCreateBtn});
  BindClick(BtnEnterRoom, {this, &UIPanelRoom::OnClickEnterBtn});
  BindClick(BtnEnterGame, {this, &UIPanelRoom::OnClickEnterGameBtn});
}

std::string UIPanelRoom::GetInputString() const {
  return inputField ? inputField->GetText() : std::string();
}

void UIPanelRoom::SetInputString(std::string_view roomId) {
  if (inputField) inputField->SetText(roomId);
}

void RoomModule::Init() {
  ScreenModule::Init();
  // m_ui is used without a check here, so the base Init has to come first.
  m_ui->OnClickClose = WeakCallback(&RoomModule::OnClickClose);
  m_ui->OnClickCreate = WeakCallback(&RoomModule::OnClickCreateRoom);
  m_ui->OnClickEnter = WeakCallback(&RoomModule::OnClickEnterRoom);
  m_ui->OnClickEnterGame = WeakCallback(&RoomModule::OnClickEnterGame);
}

void RoomModule::SetRoomId(std::string_view roomId) {
  if (m_ui) m_ui->SetInputString(roomId);
}

void RoomModule::OnClickClose() {
  LayoutMgr::Required().ClosePanel(eLM_PanelRoom);
}

void RoomModule::OnClickCreateRoom() {
  BattleNetRunTime::Required().SendMessage(std::make_shared<FspGameCreateRoom>());
}

void RoomModule::OnClickEnterRoom() {
  // Text that is no number, an empty field included, becomes 0 and is refused along with negative
  // numbers: "12" joins room 12, "abc" and "-3" only log the error.
  const int32_t roomId = Engine::ReadInt32(GetRoomId()).value_or(0);
  if (roomId < 1) return Engine::Log::Error("房间Id不能为0");
  const auto message = std::make_shared<FspGameJoinRoom>();
  message->m_roomId = roomId;
  message->m_userId = ActorIdOfPlayer();
  BattleNetRunTime::Required().SendMessage(message);
}

void RoomModule::OnClickEnterGame() {
  const auto message = std::make_shared<FspPlayerReady>();
  message->nActorDBID = ActorIdOfPlayer();
  BattleNetRunTime::Required().SendMessage(message);
  // The lobby closes as soon as the message is handed over; no answer is awaited here.
  OnClickClose();
}

}  // namespace MavoGame
