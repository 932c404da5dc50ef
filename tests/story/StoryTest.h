/*
 * Builds a small game world for tests that play a story graph and watch its nodes, messages and
 * log. A test gives nodes and links as text; they are written as a graph file, loaded by the
 * player and moved on by stepping frames. The touch helpers step frames too, so simulated time
 * passes with each tap or drag. Log lines pile up until the errors are read, which empties the log
 * for the other checks as well.
 */
#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "core/bus/MsgManager.h"
#include "engine/content/Resources.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "story/graph/EventManager.h"
#include "story/graph/StoryGraph.h"
#include "story/player/StoryGameMgr.h"
#include "support/GameWorld.h"
#include "support/Repository.h"

// A world with the sample's story content beside the test's own files, a main camera, and a finger.
class StoryTest : public testing::Test {
 protected:
  using Texts = std::vector<std::string>;

  StoryTest() {
    for (const std::string part :
         {"Story", "Atlas", "Guide", "Music", "Shaders", "fonts", "UI/Home", "UI/Scene/MainCity/Sample"}) {
      // The tests write into this copy, so files they add or replace stay out of the repository's
      // content.
      const std::filesystem::path copy = world.folder / ("resources/" + part);
      std::filesystem::create_directories(copy);
      std::filesystem::copy(InRepository("content/resources/" + part), copy,
                            std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
    }
    MsgManager::SetMsgToLuaCbk([this](std::string key, std::string text) { completions.push_back(key + " " + text); });
    camera = world.Make("camera")->Add<Engine::Camera>();
    camera->GetNode().SetTag("MainCamera");
    // An orthographic view turns equal ground distances into equal pixel distances wherever they
    // lie, so a drag between two ground points moves by their difference.
    camera->isOrthographic = true;
  }

  void Write(const std::string& name, std::string_view text) {
    world.Write("resources/" + name, text);
    Engine::Resources::SetFolder(world.folder / "resources");
  }

  // The nodes "start" and "end" are there. Links are written "a>b b/port>c", where the port is "exit" unless it is
  // named; a "#" stands for a blank.
  void WriteGraph(const std::string& name, std::string nodes, std::string_view links) {
    // "a>b" becomes a link from "a/exit" to "b/enter", and "b/port>c" one from "b/port" to
    // "c/enter". The "#" is replaced in the source end alone. A link needs its ">", as both ends
    // are read without a check.
    for (const std::string_view link : Engine::Split(links, " ")) {
      const std::vector<std::string_view> ends = Engine::Split(link, ">");
      nodes += Engine::Format(R"(<Link from="{0}{1}" to="{2}/enter"/>)", Engine::Replace(ends[0], "#", " "),
                              ends[0].find('/') == std::string_view::npos ? "/exit" : "", ends[1]);
    }
    Write(name + ".graph", R"(<SLG_Graph><StartNode name="start"/><EndNode name="end"/>)" + nodes + "</SLG_Graph>");
  }
  // The frame after the call lets the first nodes enter before a test looks at them.
  void Start(const std::string& path) {
    StoryGameMgr::Play(path);
    Step();
  }
  void Play(const std::string& nodes, std::string_view links) {
    WriteGraph("Story/T", nodes, links);
    Start("Story/T");
  }
  // A frame is 0.1 seconds, so ten frames make one second. A duration such as 0.45 falls between
  // two frames, which keeps rounding from deciding when it ends.
  void Step(int frames = 1) { world.Step(frames, 0.1); }

  // The default of 100 seconds is 1000 frames, so a waiting node stays in Running() and marks
  // which way the graph went.
  static std::string Wait(const std::string& name, double seconds = 100) {
    return Engine::Format(R"(<WaitNode name="{0}"><data waitTime="{1}"/></WaitNode>)", name, seconds);
  }
  // Values go into the XML unescaped, so they must hold no quotes or angle brackets. An empty list
  // gives an empty element.
  static std::string Items(const std::string& field, const Texts& values) {
    std::string items;
    for (const std::string& value : values) items += "<Item value=\"" + value + "\"/>";
    return "<" + field + ">" + items + "</" + field + ">";
  }
  static std::string Event(const std::string& name, const Texts& enter, const Texts& send = {}) {
    return "<SLG_EventNode name=\"" + name + "\">" + Items("EnterEvents", enter) + Items("SendEvents", send) +
           "</SLG_EventNode>";
  }

  // Needs a living player; Running() checks for one before it comes here.
  static StoryGameMgr& Player() { return *StoryGameMgr::instance; }
  template <class T>
  static T& NodeOf(std::string_view name) {
    // The name must exist in the current graph. A node of another type throws std::bad_cast, which
    // fails the test.
    return dynamic_cast<T&>(*Player().curGraph->FindNode(name));
  }
  // The names of the running nodes, in the list's order.
  static std::string Running() {
    // "no graph" differs from an empty string, which means a graph without running nodes.
    if (!StoryGameMgr::instance || !Player().curGraph) return "no graph";
    Texts names;
    for (const StoryBaseNode* node : Player().curGraph->RunningNodes()) names.push_back(node->Name());
    return Engine::Join(names, " ");
  }
  static void Send(GameEvent key, const Engine::Value& value = {}) {
    EventManager::GetInstance()->DispatchEvent(key, value);
  }
  static void Send(const char* event) { Send(GameEvent::Global_Event, event); }
  static int ListenerCount() { return EventManager::GetInstance()->ListenerCount(); }
  static Engine::Node* Find(std::string_view path) { return Engine::Scene::Find(path); }

  // Errors and exceptions since the last call, without the lines that the tutorial always writes.
  Texts TakeErrors() {
    Texts errors;
    for (const Engine::LogLine& line : world.log.Lines()) {
      const bool isError = line.type == Engine::LogType::Error || line.type == Engine::LogType::Exception;
      if (isError && line.text != "设置初始Mesh" && line.text != "点下" && line.text != "抬起")
        errors.push_back(line.text);
    }
    // Drops lines of all types, not just errors. WasSent() therefore finds only events logged
    // after the last call, and must be asked first if both matter.
    world.log.Clear();
    return errors;
  }
  bool WasSent(const std::string& event) const {
    return world.log.Has(Engine::LogType::Log, "派发事件:Global_Event  值为:" + event);
  }

  // Each phase gets a frame of its own, as the next phase would otherwise replace it on the same
  // finger. A tap thus takes 0.2 seconds and a drag 0.3, which counts against running animations.
  void Touch(Engine::TouchPhase phase, Engine::Vector2 point) {
    Engine::InputControl::SetTouch(0, phase, point);
    Step();
  }
  void Tap(Engine::Vector2 point) {
    Touch(Engine::TouchPhase::Began, point);
    Touch(Engine::TouchPhase::Ended, point);
  }
  void Drag(Engine::Vector2 from, Engine::Vector2 to) {
    Touch(Engine::TouchPhase::Began, from);
    Touch(Engine::TouchPhase::Moved, to);
    Touch(Engine::TouchPhase::Ended, to);
  }
  // The story's canvases have no camera, so their nodes stand at their pixels.
  void TapNode(std::string_view path) {
    const Engine::Node* node = Find(path);
    // A failed assertion leaves this helper only; the calling test goes on without the tap.
    ASSERT_TRUE(node) << path;
    Tap({node->Position().x, node->Position().y});
  }
  // The grid's y is the world's z, and the ground lies at height 0.
  Engine::Vector2 OnGround(float x, float z) const {
    const Engine::Vector3 point = camera->WorldToScreen({x, 0, z});
    return {point.x, point.y};
  }

  Texts completions;  // before the world, whose end may still send messages
  GameWorld world;
  Engine::Ref<Engine::Camera> camera;
};
