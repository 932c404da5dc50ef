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

// The node's component of a class, by the class's name, or nil. "Transform" gives the node itself, and so does
// "RectTransform" when the node has a rectangle.
Engine::Object* GetComponent(std::string_view className, Engine::Node* root, std::string_view path = {});
// The components of a class on the node and on all below it, level by level, inactive nodes too: at most one of each
// node. Nil without the node.
inline constexpr At<UiRoot::ComponentsByName> GetComponentList;
// Adds a component by the name of its class, enabled, and returns it. An unknown class is an error.
inline constexpr At<UiRoot::AddComponentByName> AddComponent;
// Enables or disables the node's component of that class. Without one nothing happens.
inline constexpr At<UiRoot::EnableComponentByName> SetComponentEnable;
// Destroys the component at once; the node stays.
void DestroyComponent(Engine::Component* component);

// Calls the method of that name, without arguments, on each component of the node that has it.
inline constexpr At<UiRoot::Send> SendMessage;
// Calls the method of that name with the value on each component of the node that has it.
inline constexpr At<UiRoot::SendValue> SendMessageWithParam;
// Calls the method of that name with an Engine.Vector2 of the two numbers on each component of the node that has it.
inline constexpr At<UiRoot::SendVector> SendMessageWithVector2Param;

// The camera that draws the node's canvas and through which taps on it are measured. A canvas inside another one, as in
// a window, goes on with the outermost one's camera. Without a canvas this logs an error.
inline constexpr At<&Engine::Canvas::SetCamera, "SetCanvasEventCamera: trans is null, path = {path}",
                    "SetCanvasEventCamera: Canvas is null, path = {path}">
    SetCanvasEventCamera;
// Whether the node's canvas group, with all canvases below it, takes taps. Without a canvas group this logs an error.
inline constexpr At<UiRoot::SetGroupTakesHits, "SetCanvasGroupBlocksRaycasts: trans is null, path = {path}",
                    "SetCanvasGroupBlocksRaycasts: component is null, path = {path}">
    SetCanvasGroupBlocksRaycasts;
// Only keeps the flag on the bodies on and below the node: no physics is simulated.
inline constexpr At<UiRoot::SetBodiesKinematic> SetAllRigidbodyIsKinematic;
// Gives the node's box collider a depth of 10, so that it takes taps as a button does, and the node a body.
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
