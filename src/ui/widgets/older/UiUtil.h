#pragma once

#include <string>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

// Small operations on the widgets of the older kit, and on colours. A missing node is left alone.
class UiUtil {
 public:
  static void Describe(Engine::TypeInfo<UiUtil>& type);

  static Engine::Colour IntToColor(std::string_view c);           // transparent black for what is no HTML colour
  static std::string ColorToString(const Engine::Colour& color);  // "<color=#FF7F00>"

  // Writes into the first label at or below the node.
  static void SetLabel(Engine::Node* trans, std::string_view label);
  // The text of the first label at or below the node.
  static std::string GetLabel(Engine::Node* trans);
  // Sets the first slider at or below the node, from 0 to 1.
  static void SetSlider(Engine::Node* root, float val);
  // The value of the first slider at or below the node.
  static float GetSlider(Engine::Node* root);

  // Sizes a widget by its texture, with a longer side of `max_size`.
  static void AdjustToMaxSize(Engine::Node* icon_tran, float max_size);
  // Gives a widget the size of its texture.
  static void MakePixelPerfect(Engine::Node* icon_tran);
  // Gives the first texture widget at or below the node `size` times the size of its texture.
  static void SetObjAdaptTexture(Engine::Node* go, float size);

  // Puts a camera's node on the layer. It then draws that layer alone and takes events from it alone.
  static void SetUICameraLayer(Engine::Node* scroll_view_camera, int32_t layer);
  static void SetParent(Engine::Node* obj, Engine::Node* parent);  // at the parent's own place
};
