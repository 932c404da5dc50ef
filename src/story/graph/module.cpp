/*
 * Tells the engine's type system which members of the story graph classes exist and under which
 * names, and enters the classes in a registry. Each Describe fills the TypeInfo of its own class:
 * nodes name their base and add their own fields, while plain data records get a constructor
 * instead. DescribeStoryGraphs then adds the event classes, the graph and the nodes. A new node
 * needs both its Describe and its line in that list.
 */
#include "story/module.h"

#include "engine/content/Template.h"
#include "engine/media/AudioClip.h"
#include "engine/values/Fields.h"
#include "story/graph/EventManager.h"
#include "story/graph/FlowNodes.h"
#include "story/graph/MediaNodes.h"
#include "story/graph/ScreenNodes.h"
#include "story/graph/StoryGraph.h"
#include "story/graph/TimelineNode.h"

void EventManager::Describe(Engine::TypeInfo<EventManager>& type) {
  // Defaults stands directly behind DispatchEvent and so goes with that method; a method added
  // between the two would take it over.
  type.Method<&EventManager::GetInstance>("GetInstance")
      .Method<&EventManager::AddListener>("AddListener")
      .Method<&EventManager::RemoveListener>("RemoveListener")
      .Method<&EventManager::DispatchEvent>("DispatchEvent")
      .Defaults(nullptr);
}

void StoryGraph::Describe(Engine::TypeInfo<StoryGraph>& type) {
  // ReadOnly belongs to the entry before it, so isStart can be read but not set, while param stays
  // writable.
  type.Base<Engine::Graph>().State<&StoryGraph::isStart>("isStart").ReadOnly().State<&StoryGraph::param>("param");
  // SetParam is the one method of the graph that is described; starting, stopping and loading stay
  // with the C++ code.
  type.Method<&StoryGraph::SetParam>("SetParam");
}

void StoryBaseNode::Describe(Engine::TypeInfo<StoryBaseNode>& type) {
  type.Base<Engine::GraphNode>().State<&StoryBaseNode::curStatus>("curStatus").ReadOnly();
}

// TalkNode, EventUINode, LoadResNode and EventSoundNode name this class as their base, so they
// don't list EnterEvents and SendEvents themselves.
void BaseEventNode::Describe(Engine::TypeInfo<BaseEventNode>& type) {
  Engine::DescribeFields<&BaseEventNode::EnterEvents, &BaseEventNode::SendEvents>(type.Base<StoryBaseNode>());
}

// ---- Flow ----

void StartNode::Describe(Engine::TypeInfo<StartNode>& type) {
  // Without fields of its own, the node shows just what its base describes, such as curStatus.
  type.Base<StoryBaseNode>();
}

void EndNode::Describe(Engine::TypeInfo<EndNode>& type) {
  type.Base<StoryBaseNode>();
}

void ChangeGraphNode::Describe(Engine::TypeInfo<ChangeGraphNode>& type) {
  Engine::DescribeFields<&ChangeGraphNode::GraphPrefab>(type.Base<StoryBaseNode>());
}

void WaitData::Describe(Engine::TypeInfo<WaitData>& type) {
  Engine::DescribeFields<&WaitData::waitTime, &WaitData::progress>(type.Constructor<>());
  // The stored field and this reader differ only in the case of the first letter, so both names
  // must be kept apart.
  type.Property<&WaitData::Progress>("Progress");
}

void WaitNode::Describe(Engine::TypeInfo<WaitNode>& type) {
  Engine::DescribeFields<&WaitNode::data>(type.Base<StoryBaseNode>());
}

void FightGameNode::Describe(Engine::TypeInfo<FightGameNode>& type) {
  Engine::DescribeFields<&FightGameNode::mapId>(type.Base<StoryBaseNode>());
}

// ---- Screens ----

void TalkNode::Describe(Engine::TypeInfo<TalkNode>& type) {
  Engine::DescribeFields<&TalkNode::talkContext>(type.Base<BaseEventNode>());
}

void OptionData::Describe(Engine::TypeInfo<OptionData>& type) {
  Engine::DescribeFields<&OptionData::Description>(type.Constructor<>());
}

void OptionNode::Describe(Engine::TypeInfo<OptionNode>& type) {
  // The base is StoryBaseNode and not BaseEventNode, so an option node has no EnterEvents or
  // SendEvents.
  Engine::DescribeFields<&OptionNode::UIPrefab, &OptionNode::exitList>(type.Base<StoryBaseNode>());
}

void EventUINode::Describe(Engine::TypeInfo<EventUINode>& type) {
  Engine::DescribeFields<&EventUINode::UIPrefab>(type.Base<BaseEventNode>());
}

void LoadResNode::Describe(Engine::TypeInfo<LoadResNode>& type) {
  Engine::DescribeFields<&LoadResNode::ResPrefab>(type.Base<BaseEventNode>());
}

// ---- Media ----

void AVProVideoData::Describe(Engine::TypeInfo<AVProVideoData>& type) {
  Engine::DescribeFields<&AVProVideoData::path, &AVProVideoData::loop, &AVProVideoData::progress>(type.Constructor<>());
  // Clone is offered for this record alone; the other data records here describe no methods.
  type.Property<&AVProVideoData::Progress>("Progress").Method<&AVProVideoData::Clone>("Clone");
}

void AVProVideoNode::Describe(Engine::TypeInfo<AVProVideoNode>& type) {
  Engine::DescribeFields<&AVProVideoNode::data, &AVProVideoNode::HideVideoOnEnd>(type.Base<StoryBaseNode>());
}

void VideoPlayNode::Describe(Engine::TypeInfo<VideoPlayNode>& type) {
  Engine::DescribeFields<&VideoPlayNode::Speed>(type.Base<StoryBaseNode>());
}

void VideoLoopNode::Describe(Engine::TypeInfo<VideoLoopNode>& type) {
  Engine::DescribeFields<&VideoLoopNode::Loop>(type.Base<StoryBaseNode>());
}

void SoundEffectData::Describe(Engine::TypeInfo<SoundEffectData>& type) {
  // Accessors follows the field that it serves, so clip goes through GetClip and SetClip. The
  // other fields are described apart, because they need no accessors.
  type.Constructor<>()
      .Field<&SoundEffectData::clip>("clip")
      .Accessors<&SoundEffectData::GetClip, &SoundEffectData::SetClip>()
      .Property<&SoundEffectData::Progress>("Progress");
  Engine::DescribeFields<&SoundEffectData::Duration, &SoundEffectData::progress>(type);
}

void SoundEffectNode::Describe(Engine::TypeInfo<SoundEffectNode>& type) {
  Engine::DescribeFields<&SoundEffectNode::data>(type.Base<StoryBaseNode>());
}

void EventSoundNode::Describe(Engine::TypeInfo<EventSoundNode>& type) {
  Engine::DescribeFields<&EventSoundNode::Clip>(type.Base<BaseEventNode>());
}

void TimelineData::Describe(Engine::TypeInfo<TimelineData>& type) {
  // Setting TimelinePrefab goes through SetTimelinePrefab, which also works out Duration: a null
  // template, or one without a TimelinePlayer on its root, gives 0. Duration is a field as well,
  // so a value written to it stands until the setter runs again.
  type.Constructor<>()
      .Field<&TimelineData::TimelinePrefab>("TimelinePrefab")
      .Accessors<&TimelineData::GetTimelinePrefab, &TimelineData::SetTimelinePrefab>()
      .Property<&TimelineData::Progress>("Progress");
  Engine::DescribeFields<&TimelineData::Duration, &TimelineData::progress>(type);
}

void TL_ContinueData::Describe(Engine::TypeInfo<TL_ContinueData>& type) {
  Engine::DescribeFields<&TL_ContinueData::ContinueNeedsEvents>(type.Constructor<>());
}

void TimelineNode::Describe(Engine::TypeInfo<TimelineNode>& type) {
  // Just the designer's settings are described. The awaited names, the early events and the
  // countdown belong to one run and are left out.
  Engine::DescribeFields<&TimelineNode::TimelineInfo, &TimelineNode::ContinueList>(type.Base<StoryBaseNode>());
}

// Base classes are added before the classes that build on them: StoryBaseNode, then BaseEventNode,
// then for instance TalkNode. Data records such as TimelineData aren't added here; they occur as
// the types of node fields.
void DescribeStoryGraphs(Engine::ClassRegistry& registry) {
  registry.Add<GameEvent>();
  registry.Add<EventManager>();
  registry.Add<StoryGraph>();
  registry.Add<StoryBaseNode>();
  registry.Add<BaseEventNode>();
  registry.Add<StartNode>();
  registry.Add<EndNode>();
  registry.Add<ChangeGraphNode>();
  registry.Add<WaitNode>();
  registry.Add<FightGameNode>();
  registry.Add<TalkNode>();
  registry.Add<OptionNode>();
  registry.Add<EventUINode>();
  registry.Add<LoadResNode>();
  registry.Add<AVProVideoNode>();
  registry.Add<VideoPlayNode>();
  registry.Add<VideoLoopNode>();
  registry.Add<SoundEffectNode>();
  registry.Add<EventSoundNode>();
  registry.Add<TimelineNode>();
}
