#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "ui/root/paths/Rows.h"

// Components by their class names, messages to them, and the switches of canvases and bodies.

namespace Engine {
class Value;
}

namespace UiRoot {

// "Transform" and "RectTransform" find the node itself.
Engine::Object* ComponentByName(Engine::Node& node, std::string_view className);
// One for each node of the subtree that has one, level by level, inactive nodes too.
std::optional<std::vector<Engine::Object*>> ComponentsByName(Engine::Node& node, std::string_view className);
// Throws ArgumentError for an unknown class.
Engine::Component* AddComponentByName(Engine::Node& node, std::string_view className);
void EnableComponentByName(Engine::Node& node, std::string_view className, bool enable);

// No component has to have the method.
void Send(Engine::Node& node, std::string_view method);
void SendValue(Engine::Node& node, std::string_view method, const Engine::Value& value);
void SendVector(Engine::Node& node, std::string_view method, float x, float y);

// Canvases below the group take hits through receivers of their own, which are switched with it.
void SetGroupTakesHits(Engine::CanvasGroup& group, bool takesHits);
void SetBodiesKinematic(Engine::Node& node, bool isKinematic);
// Gives a button's box collider some depth and a body that never moves by itself.
void MakeSolidButton(Engine::Node& node);

}  // namespace UiRoot

namespace MVUINew {

Engine::Object* GetComponent(std::string_view className, Engine::Node* root, std::string_view path = {});
inline constexpr At<UiRoot::ComponentsByName> GetComponentList;
inline constexpr At<UiRoot::AddComponentByName> AddComponent;
inline constexpr At<UiRoot::EnableComponentByName> SetComponentEnable;
void DestroyComponent(Engine::Component* component);  // at once

inline constexpr At<UiRoot::Send> SendMessage;
inline constexpr At<UiRoot::SendValue> SendMessageWithParam;
inline constexpr At<UiRoot::SendVector> SendMessageWithVector2Param;

inline constexpr At<&Engine::Canvas::SetCamera, "SetCanvasEventCamera: trans is null, path = {path}",
                    "SetCanvasEventCamera: Canvas is null, path = {path}">
    SetCanvasEventCamera;
inline constexpr At<UiRoot::SetGroupTakesHits, "SetCanvasGroupBlocksRaycasts: trans is null, path = {path}",
                    "SetCanvasGroupBlocksRaycasts: component is null, path = {path}">
    SetCanvasGroupBlocksRaycasts;
inline constexpr At<UiRoot::SetBodiesKinematic> SetAllRigidbodyIsKinematic;
inline constexpr On<UiRoot::MakeSolidButton> FixBlockBtn;

}  // namespace MVUINew

namespace MVUI {

inline constexpr At<UiRoot::ComponentByName, "GetTrans trans null:"> GetComponent;
inline constexpr At<UiRoot::ComponentsByName, "GetComponentList trans null"> GetComponentList;
inline constexpr At<UiRoot::AddComponentByName, "GetTrans trans null"> AddComponent;
void SetComponentEnable(std::string_view className, bool enable, Engine::Node* root, std::string_view path = {});

inline constexpr At<UiRoot::Send, "SetPos trans null"> SendMessage;
inline constexpr At<UiRoot::SendValue, "SetPos trans null"> SendMessageWithParam;
inline constexpr At<UiRoot::SendVector, "SetPos trans null"> SendMessageWithVector2Param;

inline constexpr At<UiRoot::SetBodiesKinematic> SetAllRigidbodyIsKinematic;
inline constexpr On<UiRoot::MakeSolidButton, "FixBlockBtn trans null"> FixBlockBtn;

}  // namespace MVUI
