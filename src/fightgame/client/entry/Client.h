#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

class ClientInit;

// How strong the device is.
enum class EnumDeviceLevel { Low, Medium, High };

// The root of the fight game, on the node "FightGame". It holds the mode's settings, starts its loading, and is the one
// place where the frame loop enters it: frames go to GameClientMgr, fixed steps to GameServerManager and the scripts.
class Client final : public Engine::Component {
 public:
  static inline Engine::Ref<Client> m_client;
  static inline bool UseLocalAB = false;

  // Null while the scene has none. The first call that finds it finishes its set-up.
  static Client* Inst();
  static Client& Required();  // throws NullReference instead

  void Init();  // starts the loading sequence
  void InitUI();
  void InitDeviceLevel();
  void InitPerfConfigByDeviceLevel() { InitRealtimeShadow(); }
  void InitRealtimeShadow() { OpenRealtimeShadow = false; }
  // Has no effect.
  void SetRealtimeShadowFollowTarget(Engine::Node* /*target*/) {}
  // Switches the keyword `_LOWDEVICE_ON` on for a weak device. None of the shipped shaders has it.
  static void PerformanceSettings();

  // Deletes the stored progress of the opening story.
  void ClearGameArchive();
  // Deletes what the scripts have stored of the fight game and of the city's fog.
  void ClearLuaFG_Config_Cache();
  void Quit();  // in ten seconds
  void QuitApplication();

  // Reports how far the player has come in the opening story, after a while.
  void StatVideo1Event();
  // Reports how far the player has come in the opening story, after a while.
  void StatVideo2Event();
  // Reports how far the player has come in the opening story, after a while.
  void StatTimeline3Event();
  // Reports how far the player has come in the opening story, after a while. "A" and "B" are two versions of it.
  void StatAMoveToTable();
  // Reports how far the player has come in the opening story, after a while.
  void StatBMoveToTable();
  // Reports the talks of the story's scene in the warehouse, each at its time.
  void StatAWareHouseTimelineEvent();
  // Reports the talks of the story's scene in the warehouse, each at its time.
  void StatBWareHouseTimelineEvent();
  // Reports after three seconds that the story's motorcycle has passed.
  void StatMotorPassEvent();

  // The developer keys, for whoever calls it once a frame. Those that change the stage do nothing in a room.
  void MyTestUpdate();

  EnumDeviceLevel DeviceLevel() const { return _deviceLevel; }
  // When the last fixed step began, in seconds since the start without the time away; views interpolate from it.
  double FrameTime() const { return frameTime; }

  void OnStart() override;
  void OnFixedStep() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<Client>& type);

  bool isFightScene = false;  // the scene is only the fight game, which then starts by itself
  bool isTestMode = true;     // the default stage starts when the loading has ended
  int32_t test_ABTest = -1;   // a forced test group
  bool needPlayStartTimeline = false;
  int32_t m_DefaultStageId = 1;
  bool m_cd = false;  // solo, skills have cooldowns only with it
  bool m_FreeMode = true;
  bool OpenRealtimeShadow = true;
  int32_t SelectCharacterIndex = 1;

  // For the fight camera, which reads only CameraOffset and CameraUseAnimator.
  Engine::Vector3 CameraOffset, RunOffset, ShootOffset;
  float RotateY = 0;
  bool CameraUseAnimator = false;

  // For developer keys that the program leaves off: stage events, and an animation id.
  std::string TestPara = "190001", TestTempPara = "8";

  float HPFollowSpeed = 0.5f;  // of the delayed bar over a head, in bar lengths a second

  // Only the scripts use these.
  bool EnableGameArchive = true, DefaultEnterMainCity = true, isLoadingEnd = false, IsOpenBlurryMask = false;
  int32_t m_mobaCameraFov = 20;
  float m_skillStartTime = 0.2f, m_skillEndTime = 30;

  std::shared_ptr<ClientInit> m_gameinit;
  Engine::Ref<Engine::Component> m_uiResInit;  // the loading screen, or null

 private:
  friend class EditClient;
  void StartLoading();
  void AddScriptHost();

  double frameTime = 0;
  EnumDeviceLevel _deviceLevel = EnumDeviceLevel::Low;
};

// The entry of the tool scenes. While one exists, stages have no placed monsters and their shots never complete.
class EditClient final : public Engine::Component {
 public:
  // How far the stage editor has come.
  enum class ProcedureType { Launch, Loaded, Combat };
  // What is edited.
  enum class EditorType { SkillEditor, GameShotEditor };

  static inline Engine::Ref<EditClient> m_EditClient;
  static EditClient* Instance() { return m_EditClient; }

  void OnCreated() override;
  void OnMapLoaded();

  static void Describe(Engine::TypeInfo<EditClient>& type);

  bool showCell = true;
  ProcedureType Procedure = ProcedureType::Launch;
  EditorType m_EditorType = EditorType::GameShotEditor;
};

}  // namespace MavoGame
