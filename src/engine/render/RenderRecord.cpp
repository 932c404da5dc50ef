/*
 * Keeps the record of drawing commands and the table of temporary textures, both in one
 * RenderRecording. RenderContext asks IsOn before it calls Add, and its commands take, find and
 * release the textures by number. Begin and End empty the entries but leave the textures alone.
 */
#include "engine/render/RenderRecord.h"

#include <map>

#include "engine/render/Lines.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct RenderRecording {
  bool isOn = false;
  std::vector<RenderRecord::Entry> entries;
  std::map<int32_t, Ref<RenderTexture>> temporary;
};
RenderRecording& Recording() {
  return FreshState<RenderRecording>();
}

}  // namespace

void RenderRecord::Begin() {
  End();
  Recording().isOn = true;
}
// Entries must be read before this call, as it clears them along with the remembered lines.
void RenderRecord::End() {
  Recording().isOn = false;
  Recording().entries.clear();
  Lines::Forget();
}
bool RenderRecord::IsOn() {
  return Recording().isOn;
}
void RenderRecord::Add(Entry entry) {
  Recording().entries.push_back(std::move(entry));
}
const std::vector<RenderRecord::Entry>& RenderRecord::Entries() {
  return Recording().entries;
}

std::vector<RenderCommand> RenderRecord::Of(RenderCommand::Kind kind) {
  std::vector<RenderCommand> commands;
  for (const Entry& entry : Recording().entries) {
    if (entry.command.kind == kind) commands.push_back(entry.command);
  }
  return commands;
}

// An earlier texture of the same name is released first; otherwise overwriting its place would
// leave it without anyone to give it back.
void TemporaryTargets::Take(int32_t name, const RenderTextureSize& size) {
  Release(name);
  Recording().temporary[name] = RenderTexture::TakeTemporary(size, PropertyKey(name).Name());
}
// Releasing an unknown name does nothing, which lets Take call this unconditionally.
void TemporaryTargets::Release(int32_t name) {
  const auto texture = Recording().temporary.find(name);
  if (texture == Recording().temporary.end()) return;
  RenderTexture::ReleaseTemporary(texture->second);
  Recording().temporary.erase(texture);
}
RenderTexture* TemporaryTargets::Find(int32_t name) {
  const auto texture = Recording().temporary.find(name);
  return texture == Recording().temporary.end() ? nullptr : texture->second.Get();
}

}  // namespace Engine
