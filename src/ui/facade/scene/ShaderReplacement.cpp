/*
 * Gives renderers of a node or subtree another shader when the shader of their first material
 * matches a name. ReplaceFoundShader asks the engine for the new shader. The other two look in a
 * dictionary of shaders and, on a miss, load a carrier prefab whose renderers bring shaders along.
 * The shared Replacement outlives the call for such loads, so a material can change after the
 * function has returned.
 */
#include "ui/facade/scene/ShaderReplacement.h"

#include <memory>

#include "assets/resources/ResMgr.h"
#include "engine/render/Renderer.h"
#include "ui/root/paths/Subtree.h"

using Engine::Material;
using Engine::Node;
using Engine::Ref;
using Engine::Renderer;
using Engine::Shader;
using UiRoot::Scope;
using UiRoot::ShadersByName;

namespace UiFacade {
namespace {

enum class NameMatch { Equals, Contains };

// The shader of the renderer's first material, when its name matches.
Shader* MatchingShader(const Renderer& renderer, std::string_view name, NameMatch match) {
  // Only the shared material is read for the test. OwnMaterial is asked for after a match, so the
  // other renderers are left alone.
  Shader* shader = renderer.SharedMaterial() ? renderer.SharedMaterial()->GetShader() : nullptr;
  if (!shader) return nullptr;
  const bool matches = match == NameMatch::Equals ? shader->Name() == name : shader->Name().find(name) != name.npos;
  return matches ? shader : nullptr;
}

// One call's wish. It lives on in the loads of the carrier that the call starts.
struct Replacement {
  std::string shaderName;
  int32_t renderQueue;
  NameMatch match;
  ShadersByName* known;  // null once the caller has his dictionary back

  void Remember(Shader* shader) const {
    // The first shader noted under a name stays; later ones of the same name don't replace it.
    if (known && shader && !known->Contains(shader->Name())) known->Add(shader->Name(), shader);
  }

  void Apply(Material* material, Shader* shader) const {
    // The material may be gone by the time a load returns, and the shader is null when a carrier's
    // renderer doesn't match.
    if (!material || !shader) return;
    material->SetShader(shader);
    material->SetRenderQueue(renderQueue);
  }

  // The carrier stays in the scene, far from every camera: it keeps its shaders loaded.
  void TakeFromCarrier(Node& carrier, Material* waiting) const {
    carrier.SetPosition(ResMgr::hide_pos);
    UiRoot::ForEach<Renderer>(carrier, Scope::All, [&](const Renderer& renderer) {
      Remember(MatchingShader(renderer, "", NameMatch::Contains));
      // If several renderers of the carrier match, each is applied in turn and the last one stays.
      Apply(waiting, MatchingShader(renderer, shaderName, match));
    });
  }
};

void ReplaceShaders(const Node& node, std::string_view name, bool withChildren, std::shared_ptr<Replacement> wish) {
  UiRoot::ForEach<Renderer>(node, withChildren ? Scope::All : Scope::Own, [&](Renderer& renderer) {
    Shader* old = MatchingShader(renderer, name, wish->match);
    if (!old) return;
    // Noted before the swap, so that a later call with the same dictionary can find the old shader
    // without a load.
    wish->Remember(old);
    const Ref<Material> material = renderer.OwnMaterial();
    // The dictionary is looked up by the exact name, even when renderers match by a part of
    // theirs. `known` needs no null check here, since the walk ends before the caller's dictionary
    // is taken back; only a late load can find it null.
    if (const Ref<Shader>* shader = wish->known->Find(wish->shaderName)) return wish->Apply(material, *shader);
    // Each matching renderer that misses starts a load of its own, which holds the wish and that
    // renderer's material. If the load gives no node, the material keeps its old shader.
    ResMgr::LoadObjectInstantiate("ui/prefab/0-10000-10000", [wish, material](Engine::Object* copy) {
      if (auto* carrier = dynamic_cast<Node*>(copy)) wish->TakeFromCarrier(*carrier, material);
    });
  });
}

}  // namespace

std::string_view ShaderNameOf(const Material& material) {
  return material.GetShader() ? material.GetShader()->DisplayName() : std::string_view();
}

void ReplaceFoundShader(Node& node, std::string_view name, std::string_view replacement, bool withChildren) {
  Shader* shader = Shader::Find(replacement);
  // A replacement that the engine can't find changes nothing.
  if (!shader) return;
  UiRoot::ForEach<Renderer>(node, withChildren ? Scope::All : Scope::Own, [&](Renderer& renderer) {
    if (MatchingShader(renderer, name, NameMatch::Contains)) renderer.OwnMaterial()->SetShader(shader);
  });
}

// The state getter is a template argument, so each of the two instantiations below works with the
// dictionary of its own namespace's state. That state outlasts the call, so `known` stays set for
// late loads.
template <UiRoot::FacadeState& (*State)()>
void ReplaceKnownShader(Node& node, std::string_view name, std::string_view replacement, int32_t renderQueue,
                        bool withChildren) {
  const Replacement wish = {std::string(replacement), renderQueue, NameMatch::Equals, &State().AlphaClipShaderDict};
  ReplaceShaders(node, name, withChildren, std::make_shared<Replacement>(wish));
}
template void ReplaceKnownShader<MVUINew::State>(Node&, std::string_view, std::string_view, int32_t, bool);
template void ReplaceKnownShader<MVUI::State>(Node&, std::string_view, std::string_view, int32_t, bool);

void ReplaceListedShader(Node& node, std::string_view name, std::string_view replacement, int32_t renderQueue,
                         bool withChildren, ShadersByName& shaders, std::string_view) {
  // Takes the caller's dictionary back at the end of the call, even after an exception. A load
  // that returns later still sets its material's shader, but no longer touches a dictionary that
  // may be gone.
  struct Lending {
    std::shared_ptr<Replacement> wish;
    ~Lending() { wish->known = nullptr; }
  };
  const Replacement wish = {std::string(replacement), renderQueue, NameMatch::Contains, &shaders};
  const Lending lending{std::make_shared<Replacement>(wish)};
  ReplaceShaders(node, name, withChildren, lending.wish);
}

}  // namespace UiFacade
