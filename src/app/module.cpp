/*
 * Makes GameMain known to the engine's class registry. DescribeApp adds the class, and Describe
 * gives its base, one field and the methods that are to be reached by name.
 */
#include "app/module.h"

#include "app/GameMain.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"

void GameMain::Describe(Engine::TypeInfo<GameMain>& type) {
  // The names are strings of their own, so renaming a member in C++ doesn't change the registered
  // name.
  type.Base<Engine::Component>()
      .Field<&GameMain::HasScriptFile>("HasScriptFile")
      .Method<&GameMain::StartNow>("StartNow")
      .Method<&GameMain::GameStartLoad>("GameStartLoad")
      .Method<&GameMain::Reload>("Reload")
      .Method<&GameMain::OnLoadingOver>("OnLoadingOver")
      .Method<&GameMain::SetFontTexture>("SetFontTexture")
      .Method<&GameMain::ReloadCoroutine>("ReloadCoroutine")
      .Method<&GameMain::aciton_handle_reload>("aciton_handle_reload");
}

void DescribeApp(Engine::ClassRegistry& registry) {
  registry.Add<GameMain>();
}
