#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/physics/Collider.h"
#include "ui/root/paths/Rows.h"

// In the older kit a node takes taps through a box collider, and a handle turns them into actions.
namespace UiFacade {

void MakeClickable(Engine::Node& node);  // fits the collider to the widget, an old one too
void MakeUnclickable(Engine::Node& node);
void SetKitClickable(Engine::Node& node, bool isClickable);
void SetKitPressable(Engine::Node& node, bool isPressable);  // an old collider keeps its size

}  // namespace UiFacade

namespace MVUI {

inline constexpr On<UiFacade::MakeClickable, "AddBoxCollider trans null"> AddBoxCollider;
inline constexpr On<UiFacade::MakeUnclickable, "RemoveBoxCollider trans null"> RemoveBoxCollider;
inline constexpr On<UiFacade::SetKitClickable, "SetClickable trans null"> SetClickable;
inline constexpr On<UiFacade::SetKitPressable, "SetTransPressed trans null"> SetTransPressed;
// Switches the node's own collider, and gives or takes those of its children.
void SetClickableNew(Engine::Node* root, std::string_view path, bool isClickable);
// Throws ArgumentError, before anything changes, when there are fewer paths or states than roots.
void SetListClickableNew(const std::vector<Engine::Node*>& roots, const std::vector<std::string>& paths,
                         const std::vector<bool>& states);

void SetBoxColliderSize(float width, float height, Engine::Node* node);
void SetBoxColliderSizeCenter(Engine::Vector2 centre, Engine::Vector2 size, Engine::Node* node);
inline constexpr At<&Engine::BoxCollider::Size, "GetBoxColliderSize trans null"> GetBoxColliderSize;
void GetBoxColliderSizeNonAlloc(Engine::Node* root, std::string_view path, float& x, float& y, float& z);

}  // namespace MVUI
