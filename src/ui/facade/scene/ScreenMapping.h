#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "ui/root/paths/Rows.h"

// Carries points and boxes from one camera's view into another's, mostly to lay UI over things in the scene.

namespace MVUINew {

// Moves `source` to where its camera shows it over `target`, and returns that world position. So a label of the UI lies
// over a thing of the scene.
Engine::Vector3 SetEqualScreenPosition(Engine::Camera& targetCamera, Engine::Node& target, Engine::Camera& sourceCamera,
                                       Engine::Node& source);
// Centres `source` over what `target` covers on the screen, moved by `offset`, and returns that area in the space of
// the source's parent, then its width and height.
Engine::Bounds SetEqualScreenView(Engine::Camera& targetCamera, Engine::Node& target, Engine::Camera& sourceCamera,
                                  Engine::Node& source, Engine::Vector2 offset, float& width, float& height);

// Puts a node of the UI over a thing of the scene, at the world depth `z`. Call it in each frame while either moves.
void UIFollowTarget(Engine::Node& uiNode, Engine::Node& target, float z, Engine::Camera& uiCamera,
                    Engine::Camera& sceneCamera);
// Puts a node of the UI over a thing of the scene, at the world depth of `zNode`. Call it in each frame while either
// moves.
void UIFollowTarget(Engine::Node& uiNode, Engine::Node& target, Engine::Node& zNode, Engine::Camera& uiCamera,
                    Engine::Camera& sceneCamera);
// Puts each node of the UI over `root`, moved by its offset in pixels, and the followers at root's own place in the
// scene. Fewer offsets than nodes are an error.
void UpdateObjectsScreenPos(const std::vector<Engine::Ref<Engine::Node>>& nodes,
                            const std::vector<Engine::Vector3>& offsets, Engine::Node* root,
                            Engine::Camera& sceneCamera, Engine::Camera& uiCamera, Engine::Node* uiFollower,
                            Engine::Node* panelFollower = nullptr);
// Puts the avatar a short step from the unit, on the side away from its target, and the line between the two. The
// line's parent is expected over the unit.
void UpdateBattleAvatarPosition(Engine::Node& unit, Engine::Vector3 targetPosition, Engine::Node& avatar,
                                Engine::Node& line, Engine::Camera& sceneCamera, Engine::Camera& uiCamera);
// Puts the node at (x, y, z) in the world, and from there by the offset times `scale` in its parent's space.
void SetWorldMarchRoadUITransFollowPos(float x, float y, float z, float offsetX, float offsetY, float offsetZ,
                                       float scale, Engine::Node* node);

}  // namespace MVUINew

namespace MVUI {

using MVUINew::SetEqualScreenPosition;
using MVUINew::UIFollowTarget;
// Knows no rectangles.
Engine::Bounds SetEqualScreenView(Engine::Camera& targetCamera, Engine::Node& target, Engine::Camera& sourceCamera,
                                  Engine::Node& source, Engine::Vector2 offset);
void UpdateObjectsScreenPos(const std::vector<Engine::Ref<Engine::Node>>& nodes,
                            const std::vector<Engine::Vector3>& offsets, Engine::Node* root,
                            Engine::Camera& sceneCamera, Engine::Camera& uiCamera, Engine::Node* uiFollower,
                            Engine::Node* panelFollower = nullptr);
// The line is a kit widget.
void UpdateBattleAvatarPosition(Engine::Node& unit, Engine::Vector3 targetPosition, Engine::Node& avatar,
                                Engine::Node& line, Engine::Camera& sceneCamera, Engine::Camera& uiCamera);

}  // namespace MVUI
