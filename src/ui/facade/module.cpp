#include "ui/facade/module.h"

#include "ui/facade/ScriptOperations.h"
#include "ui/root/paths/FacadeState.h"

void UiFacade::ScriptTable::Describe(Engine::TypeInfo<ScriptTable>& type) {
  using MVUINew::State;
  type.Named("MVUINew")
      // Called with a node and its new engine layer, after MVUINew.SetLayer, SetChild and the AddChild that copies, and
      // where the program does the same, as with the models of a window that is hidden. The AddChild that makes an
      // empty rectangle doesn't call it.
      .Property<[] { return State().SetLayerCb; },
                [](UiRoot::LayerCallback callback) { State().SetLayerCb = std::move(callback); }>("SetLayerCb")
      // The shaders by name that ReplaceShaderAndSetRenderQueue has met so far, and takes from here.
      .Property<[]() -> UiRoot::ShadersByName& { return State().AlphaClipShaderDict; },
                [](UiRoot::ShadersByName shaders) { State().AlphaClipShaderDict = std::move(shaders); }>(
          "AlphaClipShaderDict");

  ScriptOperations operations(type);
  DescribePathOperations(operations);
  DescribeCanvasOperations(operations);
  DescribeKitOperations(operations);
  DescribeTweenOperations(operations);
  DescribeSceneOperations(operations);
}

void DescribeUiFacade(Engine::ClassRegistry& registry) {
  registry.Add<UiFacade::ScriptTable>();
}
