/*
 * Writes the abilities of the graphics into the shared Engine::Device: fixed values that need no
 * context, and those asked from the current OpenGL context.
 */
#include "desktop/drawing/Graphics.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include "engine/device/Device.h"

namespace Desktop {

void Graphics::NoteCommon() {
  Engine::Device& device = Engine::Device::current;
  device.supportsInstancing = true;
  device.supportsEtc2Rgba8 = true;
  device.otherTextureSizes = Engine::TextureSizes::Full;
  device.textureCopy = Engine::TextureCopy::Basic;
}

void Graphics::ReadCard() {
  const auto text = [](GLenum name) {
    // glGetString gives null on an error, from which a std::string must not be built.
    const GLubyte* value = glGetString(name);
    return value ? std::string(reinterpret_cast<const char*>(value)) : std::string();
  };
  Engine::Device& device = Engine::Device::current;
  device.graphicsName = text(GL_RENDERER);
  device.graphicsApi = "OpenGLES3";
  device.graphicsVersion = text(GL_VERSION);
  GLint major = 0, minor = 0;
  glGetIntegerv(GL_MAJOR_VERSION, &major);
  glGetIntegerv(GL_MINOR_VERSION, &minor);
  // Compute shaders came with OpenGL ES 3.1. As the context has at least version 3, 3.0 gives
  // false and 3.1 true.
  device.supportsComputeShaders = major > 3 || minor >= 1;
  device.supportsSparseTextures = SDL_GL_ExtensionSupported("GL_EXT_sparse_texture");
  device.supportsAstc4x4 = SDL_GL_ExtensionSupported("GL_KHR_texture_compression_astc_ldr");
}

}  // namespace Desktop
