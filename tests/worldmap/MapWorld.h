#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/device/WorkControl.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

// A world whose background jobs come back in the next frame.
struct MapWorld : GameWorld {
  MapWorld() { Engine::WorkControl::SetWorkersInline(true); }
  ~MapWorld() { Engine::WorkControl::SetWorkersInline(false); }

  // A node with a renderer and a material, which scripts know by its name.
  Engine::Node* MakeShown(const std::string& name, Engine::Node* parent = nullptr) {
    Engine::Node* node = Make(name, parent);
    node->Add<Engine::MeshRenderer>()->SetSharedMaterial(Engine::New<Engine::Material>());
    SetGlobal(name, node);
    return node;
  }

  // Sets the component up before its first hook, as a template does. Scripts know it as `it`.
  template <class T, class SetUp>
  T* AddTo(Engine::Node* node, const SetUp& setUp) {
    node->SetActive(false);
    T* component = node->Add<T>();
    setUp(*component);
    node->SetActive(true);
    SetGlobal("it", component);
    return component;
  }
  template <class T>
  T* AddTo(Engine::Node* node) {
    return AddTo<T>(node, [](T&) {});
  }

  static Engine::Material& MaterialOf(Engine::Node* node) { return *node->Get<Engine::Renderer>()->SharedMaterial(); }
  static Engine::Texture2D& TextureOf(Engine::Node* node, const char* property) {
    return *Engine::Ref(static_cast<Engine::Texture2D*>(MaterialOf(node).GetTexture(property)));
  }

  static std::vector<int> AlphaRow(const Engine::Texture2D& mask, int x, int y, int count) {
    const auto first = mask.Bytes().begin() + y * mask.Width() + x;
    return {first, first + count};
  }
  static std::vector<int> Channels(Engine::Colour32 colour) { return {colour.r, colour.g, colour.b, colour.a}; }
  static int CountBytes(const Engine::Texture2D& mask, uint8_t value) {
    return static_cast<int>(std::ranges::count(mask.Bytes(), value));
  }
};
