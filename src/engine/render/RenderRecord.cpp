#include "engine/render/RenderRecord.h"

#include <map>

#include "engine/render/Lines.h"
#include "engine/scene/SceneControl.h"

namespace Engine {
namespace {

bool g_isOn = false;
std::vector<RenderRecord::Entry> g_entries;
std::map<int32_t, Ref<RenderTexture>> g_temporary;

}  // namespace

void RenderRecord::Begin() {
  SceneControl::AtReset(End);
  End();
  g_isOn = true;
}
void RenderRecord::End() {
  g_isOn = false;
  g_entries.clear();
  Lines::Forget();
}
bool RenderRecord::IsOn() {
  return g_isOn;
}
void RenderRecord::Add(Entry entry) {
  g_entries.push_back(std::move(entry));
}
const std::vector<RenderRecord::Entry>& RenderRecord::Entries() {
  return g_entries;
}

std::vector<RenderCommand> RenderRecord::Of(RenderCommand::Kind kind) {
  std::vector<RenderCommand> commands;
  for (const Entry& entry : g_entries) {
    if (entry.command.kind == kind) commands.push_back(entry.command);
  }
  return commands;
}

void TemporaryTargets::Take(int32_t name, const RenderTextureSize& size) {
  Release(name);
  g_temporary[name] = RenderTexture::TakeTemporary(size, PropertyKey(name).Name());
}
void TemporaryTargets::Release(int32_t name) {
  const auto texture = g_temporary.find(name);
  if (texture == g_temporary.end()) return;
  RenderTexture::ReleaseTemporary(texture->second);
  g_temporary.erase(texture);
}
RenderTexture* TemporaryTargets::Find(int32_t name) {
  const auto texture = g_temporary.find(name);
  return texture == g_temporary.end() ? nullptr : texture->second.Get();
}

}  // namespace Engine
