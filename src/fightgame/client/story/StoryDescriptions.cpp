/*
 * Describes the story classes to the engine's type information: which members can be reached by
 * name, in which overload and under which name. Each Describe fills the TypeInfo that it is given,
 * and DescribeClientStory registers the classes together. Overloads are chosen by their signature,
 * and the shader replacements are added as small extension functions that call the helpers of
 * LocalShaders.h.
 */
#include "engine/animation/TimelinePlayer.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "fightgame/client/story/LocalShaders.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/sim/Describing.h"
#include "framework/config/stage/TimelineTables.h"
#include "framework/runtime/DescribeManager.h"
#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

void TimelineManager::Describe(Engine::TypeInfo<TimelineManager>& type) {
  using T = TimelineManager;
  using Engine::Pick;
  // PlayTimeLine, PlayTimeLineWithStartTime and ContinueTimeline are overloaded, so a bare pointer
  // to them would be ambiguous; Pick names the signature, and each overload is added under the
  // same name. Defaults(false) belongs to the method before it and supplies its last argument.
  DescribeManager<&T::OffsetTL, &T::isTest, &T::OnResLoad, &T::OnEntityBindLoad, &T::ReleaseTimeline,
                  &T::CloseAllTimeline, &T::GetCurTimelineId, &T::SkipCurTimelineByTime, &T::SetTimelinePlayBySecond,
                  &T::PreloadTimelineAssset, &T::PreloadSubtitlePanel, &T::StopShowSubTitle, &T::ResetSubTitleData,
                  &T::Frame2MilliSecond, &T::SetSLGTimelineRoot, &T::PlayTimeLineByLua, &T::CloseTimelineByLua,
                  &T::CloseAllLuaTimeline, &T::ShowSLGTimeline, &T::GetDirectorByTimelineId, &T::PauseTimeline,
                  &T::OnGuideInfo>(type)
      .Method<Pick<void(const Engine::Value&)>(&T::PlayTimeLine)>("PlayTimeLine")
      .Method<Pick<void(int32_t, Action, bool)>(&T::PlayTimeLine)>("PlayTimeLine")
      .Defaults(false)
      .Method<Pick<void(int32_t, Action, Vector3, Vector3, Vector3)>(&T::PlayTimeLine)>("PlayTimeLine")
      .Method<Pick<void(int32_t, Action, float)>(&T::PlayTimeLineWithStartTime)>("PlayTimeLineWithStartTime")
      .Method<Pick<void(int32_t, Action, Vector3, Vector3, Vector3, float)>(&T::PlayTimeLineWithStartTime)>(
          "PlayTimeLineWithStartTime")
      .Method<&T::PauseCurTimeline>("PauseCurTimeline")
      .Defaults(false)
      .Method<Pick<void()>(&T::ContinueTimeline)>("ContinueTimeline")
      .Method<Pick<bool(int32_t)>(&T::ContinueTimeline)>("ContinueTimeline")
      .Extension<[](T&, Engine::Node& object) { RebindRendererShaders(object); }>("ReplaceShader")
      .Property<&T::IsPlaying>("isPlaying")
      .Property<&T::CurCsvData>("curCsvData")
      .State<&T::LoadBindGos>("LoadBindGos")
      .State<&T::PlayTimeLineHandler>("PlayTimeLineHandler")
      .State<&T::AllResLoadedHandler>("AllResLoadedHandler")
      .State<&T::ReleaseTimelineHandler>("ReleaseTimelineHandler");
}

void GameArchiveLoadInfo::Describe(Engine::TypeInfo<GameArchiveLoadInfo>& type) {
  using T = GameArchiveLoadInfo;
  // An object from the empty constructor has the members' initial values: 0, 0 and false.
  DescribeMembers<&T::MapId, &T::TimelineId, &T::ContainFight>(type).Constructor<>();
}

void GameArchiveMgr::Describe(Engine::TypeInfo<GameArchiveMgr>& type) {
  using T = GameArchiveMgr;
  // Both forms of Load are offered: the one without arguments goes to TargetLoadGameArchiveNode(),
  // the other to the node it is given.
  DescribeManager<&T::VersionNodes, &T::EnableArchive, &T::SetArchiveNode, &T::SetUID, &T::OnLoaded, &T::AddLoadCount,
                  &T::NewGameArchiveInfo, &T::PlayStage3_Timeline2, &T::Play_JiuGuanJiaoTan>(type)
      .Method<Engine::Pick<void()>(&T::Load)>("Load")
      .Method<Engine::Pick<void(GameArchiveNode)>(&T::Load)>("Load");
  // Readable but not writable by name, because a plain assignment would bypass SetArchiveNode,
  // which also moves the target and stores the node. EnableGameArchive is read-only below for a
  // like reason: EnableArchive resets the target with it.
  DescribeMembers<&T::CurGameArchiveNode>(type).ReadOnly();
  // Worked out at each reading, and may then come from the preferences.
  type.Property<&T::TargetLoadGameArchiveNode>("TargetLoadGameArchiveNode");
  DescribeMembers<&T::EnableGameArchive>(type).ReadOnly();
  DescribeMembers<&T::LoadCount>(type).ReadOnly();
}

void ChatMgr::Describe(Engine::TypeInfo<ChatMgr>& type) {
  using T = ChatMgr;
  // ReplaceShader treats graphics here, while the extension of the same name on TimelineManager
  // treats renderers.
  DescribeManager<&T::closePanelOnFinish, &T::ShowChat, &T::OnClickChatPanel, &T::SetCloseOnFinish>(type)
      .Extension<[](T&, Engine::Node& go) { RebindGraphicShaders(go); }>("ReplaceShader");
}

void GuideMgr::Describe(Engine::TypeInfo<GuideMgr>& type) {
  using T = GuideMgr;
  // PerformForceGuide can be called under two names, its own and OnClickForceGuide.
  // ReplaceWithLocalShader handles renderers and graphics alike, so one call covers a widget that
  // has both.
  DescribeManager<&T::ShowGuideBtn, &T::OnClickGuide, &T::CheckShowSkillGuide, &T::ShowForceGuide,
                  &T::PerformForceGuide, &T::HideForceGuide>(type)
      .Method<&T::PerformForceGuide>("OnClickForceGuide")
      .Extension<[](T&, Engine::Node& widget) { RebindRendererShaders(widget), RebindGraphicShaders(widget); }>(
          "ReplaceWithLocalShader");
}

// A further story class needs a Describe of its own and a place in this list.
void DescribeClientStory(Engine::ClassRegistry& registry) {
  RegisterAll<TimelineManager, GameArchiveMgr, GameArchiveLoadInfo, ChatMgr, GuideMgr>(registry);
}

}  // namespace MavoGame
