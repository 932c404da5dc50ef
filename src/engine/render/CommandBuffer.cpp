/*
 * Records drawing work as a list of commands and executes none of it. Each recording method
 * appends one command through Add and fills in just the fields that its kind uses; the others keep
 * their defaults. The commands stay in the order of the calls until Clear, so one buffer can be
 * executed repeatedly.
 */
#include "engine/render/CommandBuffer.h"

namespace Engine {

// The reference points into the vector, and the next Add may move its elements. Callers therefore
// fill the command in at once and don't keep it.
RenderCommand& CommandBuffer::Add(RenderCommand::Kind kind, int32_t name) {
  RenderCommand& command = m_commands.emplace_back();
  command.kind = kind;
  command.name = name;
  return command;
}

void CommandBuffer::TakeTemporary(PropertyKey name, const RenderTextureSize& size) {
  Add(RenderCommand::Kind::TakeTemporary, name.id).size = size;
}
void CommandBuffer::ReleaseTemporary(PropertyKey name) {
  Add(RenderCommand::Kind::ReleaseTemporary, name.id);
}

void CommandBuffer::Copy(const RenderTarget& source, const RenderTarget& target, Material* material, int32_t pass) {
  RenderCommand& command = Add(RenderCommand::Kind::Copy);
  command.source = source;
  command.target = target;
  command.material = material;
  command.pass = pass;
}

void CommandBuffer::SetTarget(const RenderTarget& target) {
  Add(RenderCommand::Kind::SetTarget).target = target;
}

void CommandBuffer::SetGlobalFloat(PropertyKey name, float value) {
  Add(RenderCommand::Kind::SetGlobalFloat, name.id).value.x = value;
}
void CommandBuffer::SetGlobalVector(PropertyKey name, Vector4 value) {
  Add(RenderCommand::Kind::SetGlobalVector, name.id).value = value;
}
void CommandBuffer::SetGlobalTexture(PropertyKey name, const RenderTarget& texture) {
  Add(RenderCommand::Kind::SetGlobalTexture, name.id).source = texture;
}

void CommandBuffer::BeginScope(std::string_view name) {
  Add(RenderCommand::Kind::BeginScope, PropertyKey(name).id);
}
void CommandBuffer::EndScope(std::string_view name) {
  Add(RenderCommand::Kind::EndScope, PropertyKey(name).id);
}

}  // namespace Engine
