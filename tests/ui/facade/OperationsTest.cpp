#include <set>

#include "FacadeWorld.h"
#include "assets/resources/ResMgr.h"
#include "engine/scene/Component.h"
#include "engine/values/Error.h"
#include "ui/root/windows/MVUIManager.h"

namespace {

using Engine::MethodInfo;
using Engine::Node;
using Engine::Value;
using Kind = Engine::Type::Kind;

class FacadeOperations : public FacadeWorld {
 protected:
  FacadeOperations() {
    ResMgr::StaticInit();
    MVUIManager::Init();
  }

  static bool IsNode(const Engine::ParameterInfo& parameter) {
    return parameter.type->kind == Kind::Object && &parameter.type->classInfo() == &Engine::ClassOf<Node>();
  }

  // Every node is `node` and every text is `text`; other objects are missing.
  static Value ArgumentFor(const Engine::ParameterInfo& parameter, Node* node, std::string_view text) {
    switch (parameter.type->kind) {
      case Kind::Object:
        return IsNode(parameter) && node ? Value(node) : Value();
      case Kind::Text:
        return text;
      case Kind::Bool:
        return true;
      case Kind::Integer:
      case Kind::Float:
      case Kind::Enumeration:
      case Kind::Value:
        return 1;
      case Kind::Vector2:
      case Kind::Vector3:
        return Engine::Vector3::One;
      case Kind::Vector4:
        return Engine::Vector4();
      case Kind::Colour:
        return Engine::Colour::Red;
      default:
        return {};
    }
  }

  // The names of the operations with a node that raise an error, though they were given all other objects they take.
  std::set<std::string> CallAllWithANode(bool hasNode, std::string_view text) {
    std::set<std::string> raising;
    for (const MethodInfo& method : Engine::ClassRegistry::Instance().Find("MVUINew")->Methods()) {
      if (std::ranges::none_of(method.parameters, IsNode)) continue;
      Node* node = hasNode ? world.Make("bare", root) : nullptr;
      std::vector<Value> arguments;
      bool lacksObject = false;
      for (const Engine::ParameterInfo& parameter : method.parameters) {
        arguments.push_back(ArgumentFor(parameter, node, text));
        lacksObject |= parameter.type->classInfo && !IsNode(parameter);
      }
      try {
        Engine::ValueCall call(arguments);
        call.Run(method, nullptr);
      } catch (const Engine::Error&) {
        if (!lacksObject) raising.insert(method.name);
      }
    }
    world.Step(2, 1);
    EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
    return raising;
  }
};

TEST_F(FacadeOperations, AMissingRootChangesNothing) {
  ResMgr::GetMaterial("UGUI_Grey");  // the loaders make a node of their own at their first use
  const int nodes = world.NodeCount();
  EXPECT_THAT(CallAllWithANode(false, "path"), testing::ElementsAre("GetSortingOrder", "SetSortingOrder"));
  EXPECT_EQ(world.NodeCount(), nodes);
}

TEST_F(FacadeOperations, AMissingPathIsPassedOver) {
  // SetChild is asked to put the node below itself.
  EXPECT_THAT(CallAllWithANode(true, "no/such/child"),
              testing::ElementsAre("GetSortingOrder", "SetChild", "SetSortingOrder"));
}

TEST_F(FacadeOperations, ABareNodeIsPassedOver) {
  EXPECT_THAT(CallAllWithANode(true, ""), testing::ElementsAre("AddComponent", "GetRectTrans", "SetChild"));
}

// A component that a script has just added has none of the parts that a template would give it.
TEST_F(FacadeOperations, NoOperationCrashesOnAComponentWithoutItsParts) {
  const Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
  int calls = 0;
  for (const Engine::ClassInfo* kind : registry.Classes()) {
    if (!kind->create || !kind->Is(Engine::ClassOf<Engine::Component>())) continue;
    if (kind->Name() == "MVUIManager" || kind->Name() == "LuaManager") continue;  // a game has one of each
    Node* holder = world.Make("holder", root);
    for (const MethodInfo& method : registry.Find("MVUINew")->Methods()) {
      if (std::ranges::none_of(method.parameters, IsNode)) continue;
      // "1" is a path, a number and the name of a mode. The node, its child and its parent all have the component.
      const Engine::Ref<Node> node = world.Make("1", world.Make("parent", holder));
      try {
        for (Node* part : {node->Parent(), node.Get(), world.Make("1", node)}) part->Add(*kind);
        std::vector<Value> arguments;
        for (const auto& parameter : method.parameters) arguments.push_back(ArgumentFor(parameter, node, "1"));
        Engine::ValueCall(arguments).Run(method, nullptr);
        ++calls;
      } catch (const Engine::Error&) {  // an error to the script is a good answer
      }
    }
    world.Step(2, 1);
    Engine::DestroyNow(holder);
    world.log.Clear();
  }
  EXPECT_GT(calls, 10000);
}

TEST_F(FacadeOperations, ScriptsGiveFlagsAsNumbersAndMayLeavePathsOut) {
  NodeAt("a/b");
  EXPECT_EQ(world.Run(R"(
    MVUINew.SetLayerCb = function(node, layer) heard = node.name .. layer end
    MVUINew.SetLayer(MVUINew.GetUISceneLayer(), root, "a")
    MVUINew.SetActive(0, root, "a/b")
    local wasShown = MVUINew.GetActive(root, "a/b")
    MVUINew.SetActive(1, root, nil)
    return heard .. tostring(wasShown) .. tostring(MVUINew.GetActive(MVUINew.FindTrans(root, "b"))))"),
            "a19falsetrue");
  EXPECT_EQ(world.Run("return MVUINew.AddChild(root, root:Find('a')).name"), "a(Clone)");
  EXPECT_EQ(world.Run("return tostring(MVUI.DungeonSelectStatus.Flash) .. tostring(MVUI.SetActive)"), "Flashnil");
}

}  // namespace
