#pragma once

#include <string>
#include <string_view>

#include "fightgame/view/panels/ScreenModule.h"

namespace Engine {
class InputField;
}

namespace MavoGame {

// The entry menu: start a fight, or open the room or the hero selection.
class UIPanelMain final : public UIBase {
 public:
  void Init() override;
  void OnClickGameStart();
  void OnClickOpenRoom();
  void OnClickSelectHero();

  static void Describe(Engine::TypeInfo<UIPanelMain>& type);

  Engine::Ref<Engine::Button> btnGameStart, btnOpenRoom, btnSelectHero;
};

// The module of the panel from which a fight starts.
struct MainModule final : ScreenModule<UIPanelMain, eLM_PanelMain> {
  void Init() override;  // also gives a player without an actor id a provisional one

  static void Describe(Engine::TypeInfo<MainModule>& type);
};

// The lobby's buttons and its room number. RoomModule sets the callbacks.
class UIPanelRoom final : public UIBase {
 public:
  void Init() override;
  std::string GetInputString() const;
  void SetInputString(std::string_view roomId);

  void OnClickCloseBtn() { OnClickClose(); }
  void OnClickCreateBtn() { OnClickCreate(); }
  void OnClickEnterBtn() { OnClickEnter(); }
  void OnClickEnterGameBtn() { OnClickEnterGame(); }

  static void Describe(Engine::TypeInfo<UIPanelRoom>& type);

  Engine::Callback<void()> OnClickClose, OnClickCreate, OnClickEnter, OnClickEnterGame;
  Engine::Ref<Engine::Button> BtnClose, BtnCreateRoom, BtnEnterRoom, BtnEnterGame;
  Engine::Ref<Engine::InputField> inputField;
};

// Opens a room, joins one and declares the player ready, by messages to the frame server.
class RoomModule final : public ScreenModule<UIPanelRoom, eLM_PanelRoom> {
 public:
  void Init() override;
  std::string GetRoomId() const { return m_ui ? m_ui->GetInputString() : std::string(); }
  void SetRoomId(std::string_view roomId);

  void OnClickClose();
  void OnClickCreateRoom();
  void OnClickEnterRoom();
  void OnClickEnterGame();

  static void Describe(Engine::TypeInfo<RoomModule>& type);
};

}  // namespace MavoGame
