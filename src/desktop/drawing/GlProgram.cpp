/*
 * Builds one OpenGL program from a shader pass's fragment text and fills its uniforms for each
 * look. The constructor puts the text into a fixed frame, compiles and links it, then lists the
 * uniforms that are in use. Use makes the program current and sets them, looking each value up
 * through HolderOf; Place and SetFog write to the current program, so they have to follow it. What
 * no holder sets gets a fallback, so nothing stays from the look before.
 */
#include "desktop/drawing/GlProgram.h"

#include <algorithm>

#include "desktop/drawing/GlTextures.h"
#include "engine/device/Clock.h"
#include "engine/device/Screen.h"
#include "engine/render/Material.h"
#include "engine/render/SceneSettings.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"

namespace Desktop {
namespace {

// Uniforms that begin with "device_" are set by the program itself.
constexpr std::string_view kVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 coordinates;
layout(location = 2) in vec4 vertexColour;
uniform mat4 device_worldToScreen;
uniform vec4 _MainTex_ST;
out vec2 device_uv;
out vec3 device_world;
out vec4 device_colour;
#ifdef DEVICE_MESH
layout(location = 3) in vec3 normal;
uniform mat4 device_toWorld, device_normalsToWorld;
const vec3 toLight = vec3(0.32, 0.81, -0.49);
const float ambient = 0.5;
#endif
#ifdef DEVICE_CLIP
uniform mat4 device_worldToClip;
out vec2 device_clipPoint;
#endif
#ifdef DEVICE_FOG
uniform vec4 device_fogByPlace;
out float device_fog;
#endif
// Passes that draw a thing again compare its depth with that of the first time.
invariant gl_Position;
void main() {
  device_uv = coordinates * _MainTex_ST.xy + _MainTex_ST.zw;
  device_world = position;
  device_colour = vertexColour;
#ifdef DEVICE_MESH
  device_world = (device_toWorld * vec4(position, 1.0)).xyz;
  if (normal != vec3(0.0)) {
    vec3 direction = normalize((device_normalsToWorld * vec4(normal, 0.0)).xyz);
    device_colour.rgb *= ambient + (1.0 - ambient) * max(0.0, dot(direction, toLight));
  }
#endif
#ifdef DEVICE_CLIP
  device_clipPoint = (device_worldToClip * vec4(device_world, 1.0)).xy;
#endif
#ifdef DEVICE_FOG
  device_fog = dot(device_fogByPlace, vec4(device_world, 1.0));
#endif
  gl_Position = device_worldToScreen * vec4(device_world, 1.0);
})";

constexpr std::string_view kFragmentFrame = R"(
precision highp float;
uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 device_uv;
in vec3 device_world;
in vec4 device_colour;
out vec4 device_result;
vec4 Fragment(vec2 uv, vec4 colour, vec3 world);
#ifdef DEVICE_CLIP
uniform vec4 device_clipBox;
uniform vec2 device_clipSoftness;
in vec2 device_clipPoint;
#endif
#ifdef DEVICE_FOG
uniform vec3 device_fogColour;
uniform int device_fogMode;
in float device_fog;
#endif
void main() {
  device_result = Fragment(device_uv, device_colour, device_world);
#ifdef DEVICE_FOG
  float fog = max(device_fog, 0.0);
  if (device_fogMode == 1) {
    fog = min(fog, 1.0);
  } else {
    fog = 1.0 - exp(device_fogMode == 2 ? -fog : -fog * fog);
  }
  device_result.rgb = mix(device_result.rgb, device_fogColour, fog);
#endif
#ifdef DEVICE_CLIP
  vec2 inside = min(device_clipPoint - device_clipBox.xy, device_clipBox.zw - device_clipPoint);
  if (inside.x < 0.0 || inside.y < 0.0) discard;
  vec2 fade = min(inside / max(device_clipSoftness, 1e-6), 1.0);
  device_result.a *= fade.x * fade.y;
#endif
}
#line 1
)";

// It works without a material too, since VectorOf falls back to white for "_Color".
constexpr std::string_view kBuiltInFragment =
    "vec4 Fragment(vec2 uv, vec4 colour, vec3 world) { return texture(_MainTex, uv) * colour * _Color; }";

// Takes either glGetShaderInfoLog or glGetProgramInfoLog. At most 399 characters are read, and a
// log without a line break is given whole.
std::string FirstLineOfLog(GLuint object, void (*read)(GLuint, GLsizei, GLsizei*, GLchar*)) {
  char log[400] = {};
  read(object, sizeof log, nullptr, log);
  const std::string_view text = log;
  return std::string(text.substr(0, text.find('\n')));
}

// The version has to be the first line of a shader, so the switches follow it. Both stages need
// the same kind, or the outputs of one would not match the inputs of the other.
std::string Frame(std::string_view source, GlProgram::Kind kind) {
  std::string text = "#version 300 es\n";
  if (kind.isClipped) text += "#define DEVICE_CLIP\n";
  if (kind.isMesh) text += "#define DEVICE_MESH\n";
  if (kind.isFogged) text += "#define DEVICE_FOG\n";
  return text.append(source);
}

// Gives the compiler's message; it is empty after a success.
std::string Attach(GLuint program, GLenum kind, const std::string& source) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint isCompiled = GL_FALSE;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
  const std::string error = isCompiled ? "" : FirstLineOfLog(shader, glGetShaderInfoLog);
  // A shader that failed is attached as well; linking then fails, and the constructor throws in
  // one place.
  glAttachShader(program, shader);
  glDeleteShader(shader);  // it goes with the program
  return error;
}

// The matrix is stored row by row and OpenGL keeps columns, hence GL_TRUE. Like all glUniform
// calls, it goes to the program in use.
void SetMatrix(GLint location, const Engine::Matrix4& matrix) {
  glUniformMatrix4fv(location, 1, GL_TRUE, matrix.m[0].data());
}

bool IsSwitchedOn(const Look& look, const std::string& keyword) {
  return (look.material && look.material->IsKeywordEnabled(keyword)) || Engine::ShaderGlobals::Switches().Has(keyword);
}

// A size of 256 by 128 gives (1/256, 1/128, 256, 128). A size of 0 counts as 1 in the division, so
// the result stays finite.
Engine::Vector4 TexelSize(Engine::Vector2 size) {
  return {1 / std::max(size.x, 1.0f), 1 / std::max(size.y, 1.0f), size.x, size.y};
}

}  // namespace

// A program that can discard pixels lets the far side of a mesh show through. The word counts
// wherever it stands in the text, even in a comment, which costs no more than the culling.
GlProgram::GlProgram(std::string_view fragment, Kind kind)
    : m_program(glCreateProgram()), m_leavesHoles(kind.isClipped || fragment.find("discard") != fragment.npos) {
  std::string error = Attach(m_program, GL_VERTEX_SHADER, Frame(kVertexSource, kind));
  error += Attach(m_program, GL_FRAGMENT_SHADER,
                  Frame(kFragmentFrame, kind).append(fragment.empty() ? kBuiltInFragment : fragment));
  glLinkProgram(m_program);
  GLint isLinked = GL_FALSE;
  glGetProgramiv(m_program, GL_LINK_STATUS, &isLinked);
  if (!isLinked) {
    // The linker's message is used only if both stages compiled, as theirs tell the cause.
    if (error.empty()) error = FirstLineOfLog(m_program, glGetProgramInfoLog);
    // The destructor doesn't run when a constructor throws, so the program is deleted here.
    glDeleteProgram(m_program);
    throw Engine::FormatError(error);
  }
  FindUniforms();
}

// A uniform that this kind lacks gets the location -1, which OpenGL ignores when a value is set,
// so the setters need not ask.
void GlProgram::FindUniforms() {
  m_worldToScreen = glGetUniformLocation(m_program, "device_worldToScreen");
  m_toWorld = glGetUniformLocation(m_program, "device_toWorld");
  m_normalsToWorld = glGetUniformLocation(m_program, "device_normalsToWorld");
  m_worldToClip = glGetUniformLocation(m_program, "device_worldToClip");
  m_clipBox = glGetUniformLocation(m_program, "device_clipBox");
  m_clipSoftness = glGetUniformLocation(m_program, "device_clipSoftness");
  m_fogColour = glGetUniformLocation(m_program, "device_fogColour");
  m_fogMode = glGetUniformLocation(m_program, "device_fogMode");
  m_fogByPlace = glGetUniformLocation(m_program, "device_fogByPlace");
  GLint count = 0;
  glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
  for (GLint index = 0; index < count; ++index) {
    char text[128] = {};
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(m_program, static_cast<GLuint>(index), sizeof text, nullptr, &size, &type, text);
    const std::string_view name = text, ending = "_TexelSize";
    // "_MainTex" isn't listed and thus keeps its initial value 0, the unit to which the drawer
    // binds the main texture.
    if (name.starts_with("device_") || name == "_MainTex") continue;
    m_uniforms.push_back({name, type, glGetUniformLocation(m_program, text), {}});
    // "_Mask_TexelSize" refers to the texture "_Mask", whose size VectorOf looks up.
    if (name.ends_with(ending)) m_uniforms.back().texelSizeOf = name.substr(0, name.size() - ending.size());
  }
}

// The nearest holder wins: the block, then the material, the shader's defaults and at last the
// global values. Null means that nobody sets the key, and the caller has to choose a fallback.
const Engine::PropertyValues* GlProgram::HolderOf(const Look& look, Engine::PropertyKey key) {
  if (look.block && look.block->IsSet(key)) return look.block;
  if (look.material && look.material->IsSet(key)) return look.material;
  const Engine::Shader* shader = look.material ? look.material->GetShader() : nullptr;
  if (shader && shader->Defaults().IsSet(key)) return &shader->Defaults();
  return Engine::ShaderGlobals::Values().IsSet(key) ? &Engine::ShaderGlobals::Values() : nullptr;
}

Engine::Vector4 GlProgram::VectorOf(const Uniform& uniform, const Look& look, Engine::Vector2 mainSize) {
  // A value that somebody sets goes before the computed ones, even for a texel size.
  if (const Engine::PropertyValues* holder = HolderOf(look, uniform.key)) return holder->GetVector(uniform.key);
  const std::string& name = uniform.key.Name();
  if (name == "_Color") return {1, 1, 1, 1};
  if (name.ends_with("_ST")) return {1, 1, 0, 0};
  // The main texture may be a surface that no holder knows, so its size comes from the caller.
  if (name == "_MainTex_TexelSize") return TexelSize(mainSize);
  if (name == "_Screen_TexelSize") {
    const Engine::Screen& screen = Engine::Screen::current;
    return TexelSize({static_cast<float>(screen.width), static_cast<float>(screen.height)});
  }
  const Engine::PropertyValues* holder = uniform.texelSizeOf ? HolderOf(look, *uniform.texelSizeOf) : nullptr;
  const Engine::Texture* texture = holder ? holder->GetTexture(*uniform.texelSizeOf) : nullptr;
  return texture ? TexelSize({static_cast<float>(texture->Width()), static_cast<float>(texture->Height())})
                 : Engine::Vector4();
}

void GlProgram::SetClip(const Clip& clip) const {
  if (!clip.space) return;
  // The inverse brings places in the world into the space of the rectangle, where its sides lie
  // along the axes even if it is turned in the world.
  SetMatrix(m_worldToClip, clip.space->WorldMatrix().Inverse());
  const Engine::Rectangle& box = clip.rectangle;
  glUniform4f(m_clipBox, box.x, box.y, box.Max().x, box.Max().y);
  glUniform2f(m_clipSoftness, clip.softness.x, clip.softness.y);
}

void GlProgram::Place(const Engine::Matrix4& toWorld) const {
  SetMatrix(m_toWorld, toWorld);
  // Normals need the inverse transposed to stay upright on a surface that is scaled unevenly: with
  // x doubled, (1, 1, 0) becomes (0.5, 1, 0). The vertex shader restores the length.
  SetMatrix(m_normalsToWorld, toWorld.Inverse().Transposed());
}

// The amount of fog before a place grows evenly with its depth, so each vertex tells its own.
void GlProgram::SetFog(const Engine::Node& camera) const {
  const Engine::SceneSettings& scene = Engine::SceneSettings::current;
  const bool isLinear = scene.fogMode == Engine::FogMode::Linear;
  const float start = isLinear ? scene.fogStart : 0;
  // Linear fog from 10 to 30 grows by 0.05 per unit, so a depth of 20 gives 20 * 0.05 - 10 * 0.05
  // = 0.5. The lower limit keeps an empty range from dividing by zero. In the other modes this is
  // depth times density, and the fragment shader applies the curve.
  const float growth = isLinear ? 1 / std::max(scene.fogEnd - scene.fogStart, 1e-6f) : scene.fogDensity;
  const Engine::Vector3 forward = camera.Forward() * growth;
  // The four numbers form a plane: their dot product with (x, y, z, 1) is the fog at that place,
  // negative before the start, which the fragment shader raises to 0.
  glUniform4f(m_fogByPlace, forward.x, forward.y, forward.z,
              -Engine::Vector3::Dot(forward, camera.Position()) - start * growth);
  glUniform3f(m_fogColour, scene.fogColour.r, scene.fogColour.g, scene.fogColour.b);
  // The shader takes 1 as linear, 2 as exponential and any other number as exponential with a
  // square, so the numbers of the enum have to agree.
  glUniform1i(m_fogMode, static_cast<GLint>(scene.fogMode));
}

void GlProgram::Use(const Look& look, const Engine::Matrix4& worldToScreen, Engine::Vector2 mainSize,
                    GlTextures& textures) const {
  // Comes first, because the uniforms below are set in the current program.
  glUseProgram(m_program);
  SetMatrix(m_worldToScreen, worldToScreen);
  SetClip(look.clip);
  GLint unit = 0;
  for (const Uniform& uniform : m_uniforms) {
    const Engine::PropertyValues* holder = HolderOf(look, uniform.key);
    if (uniform.type == GL_SAMPLER_2D) {
      // Counted up before its use, so the first texture gets unit 1 and the main texture keeps
      // unit 0.
      glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(++unit));
      textures.Bind(holder ? holder->GetTexture(uniform.key) : nullptr);
      glUniform1i(uniform.location, unit);
    } else if (uniform.type == GL_BOOL) {
      // A bool is a keyword that the material or the global switches turn on, not a property.
      glUniform1i(uniform.location, IsSwitchedOn(look, uniform.key.Name()));
    } else if (uniform.type == GL_INT) {
      glUniform1i(uniform.location, holder ? holder->GetInt(uniform.key) : 0);
    } else if (uniform.type == GL_FLOAT) {
      // Only "_Time" runs by itself, and a holder that sets it stops that.
      const float fallback = uniform.key.Name() == "_Time" ? Engine::Clock::TimeSinceSceneLoaded() : 0;
      glUniform1f(uniform.location, holder ? holder->GetFloat(uniform.key) : fallback);
    } else if (uniform.type == GL_FLOAT_VEC4) {
      const Engine::Vector4 value = VectorOf(uniform, look, mainSize);
      glUniform4f(uniform.location, value.x, value.y, value.z, value.w);
    }
  }
  // The next main texture is bound without choosing a unit, so it would land in the last one used
  // here.
  glActiveTexture(GL_TEXTURE0);
}

}  // namespace Desktop
