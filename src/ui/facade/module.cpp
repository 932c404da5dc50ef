#include "ui/facade/module.h"

#include "ui/facade/ScriptOperations.h"
#include "ui/root/paths/FacadeState.h"

void UiFacade::ScriptTable::Describe(Engine::TypeInfo<ScriptTable>& type) {
  using MVUINew::State;
  type.Named("MVUINew")
      .Property<[] { return State().SetLayerCb; },
                [](UiRoot::LayerCallback callback) { State().SetLayerCb = std::move(callback); }>("SetLayerCb")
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
