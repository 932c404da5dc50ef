#pragma once

#include <memory>
#include <string>

#include "base/runtime/Singleton.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Node.h"
#include "fightgame/client/story/FrameTimer.h"
#include "fightgame/client/story/HeldResource.h"

namespace MavoGame {

struct ChatCsvData;

// Shows one line of the story's dialogue: the speaker's portrait slides in, and the line is typed out. A tap completes
// it, a second one closes it and lets the timeline go on.
class ChatMgr : public ServerSingleton<ChatMgr> {
 public:
  enum class ChatStrStatus { Init, Growing, Full };
  static constexpr int32_t PanelResId = 999;

  // Shows a line of the dialogue table, in place of one that is open. It pauses the fight, and whoever gives the
  // callback resumes it. A line that the table lacks is logged and counts as closed.
  void ShowChat(int32_t chatId, Engine::Callback<void()> closeCb);
  // A tap on the line: completes it, or closes it.
  void OnClickChatPanel();
  // An open line has a callback, and the fight stands still until that comes.
  bool PausesFight() const { return !CloseCallBack.IsEmpty(); }
  void EndWithStage();  // closes a line of the stage that is left; nothing follows it
  // Whether the panel goes with its line.
  void SetCloseOnFinish(bool isClose) { closePanelOnFinish = isClose; }
  void Update(float fTime, float fDTime) override;

  static void Describe(Engine::TypeInfo<ChatMgr>& type);

  bool closePanelOnFinish = true;

 private:
  void OnPanelLoaded();
  void ShowChatPanel();
  void OnCharacterLoad();
  void SetCharacterAlpha(float value);
  void StartPlayChat();
  void OnChatShowFinished();
  void CloseLine();
  void ReleaseRes();

  HeldResource m_panelRes, curCharacterRes;
  Engine::Ref<Engine::Node> PanelChat, CharacterRoot, NameRoot, NameText, ChatText, EndEffect, curCharacter;
  Engine::TweenHandle m_slide;

  std::shared_ptr<ChatCsvData> curChatData;
  Engine::Callback<void()> CloseCallBack;
  std::string ChatStr;
  ChatStrStatus curChatStatus = ChatStrStatus::Init;
  float CharInterval = 0.1f, CharDuration = 0;  // seconds
  int32_t CurShowCharNum = 0;                   // UTF-16 units
  int32_t curPlayingSoundId = -1;
  bool m_isOfStage = false;
  FrameTimer m_missingLine;
};

}  // namespace MavoGame
