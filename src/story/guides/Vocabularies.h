#pragma once

#include <cstdint>

#include "engine/values/EnumInfo.h"

// The designers' words for the numbers in guide trees. The tasks store plain integers and only the scripts give them a
// meaning, so the members exist as names alone and not in C++.
namespace BTGuide::Editor::Config {

// The scenes in which a guide can run. 0 is none, 99 is for tests.
enum class SceneType : int32_t {};
// What happens in the game that can start a guide.
enum class ActionType : int32_t {};
// What a guide can ask the scripts.
enum class ConditionType : int32_t {};
// How strictly a guide holds the player: 0 he can leave it, 1 he cannot, 2 it is only a hint, 3 it ends when he uses
// something else.
enum class ForceType : int32_t {};
// How strictly a step of a guide holds the player: 0 he can leave it, 1 he cannot, 2 it is only a hint, 100 is as its
// guide says.
enum class PlotForceType : int32_t {};
// What comes before a guide's first step: 1 nothing, 2 all windows are closed, 3 it waits until none is open.
enum class StartOperationType : int32_t {};
// How a step darkens the screen: 0 not at all, 1 around what it points at, 2 all of it.
enum class MaskType : int32_t {};
// How a step marks what it points at: 1 by a frame, 2 by ripples.
enum class FocusType : int32_t {};
// Which tap ends a step: 1 on what it points at, 2 anywhere.
enum class ClickType : int32_t {};
// Where a step's arrow points: 0 is chosen by itself, 1 up, 2 down, 3 left, 4 right.
enum class ArrowTowardsType : int32_t {};
// Where a step's text stands: 0 is chosen by itself, 1 above, 2 below, 3 on the left, 4 on the right, 5 on the side
// that has room.
enum class HintPositionType : int32_t {};
// Where the speaker stands: 0 nobody is seen, 1 on the left, 2 on the right, 3 in the middle.
enum class DialogCharacterStyle : int32_t {};
// How a speaker appears: 0 at once, 1 from the edge, 2 by fading in.
enum class ModelShowRhythm : int32_t {};
// How a speaker disappears: 1 to the edge, 0 and 2 at once.
enum class ModelHideRhythm : int32_t {};
// The buttons of a dialogue: 1 none, 2 continue, 3 confirm and cancel, 4 confirm, 5 fight, 6 go there, 7 go and see.
enum class DialogButtonStatus : int32_t {};
// When the scripts shall finish a step that sends a message: 1 at once, 2 later, by hand.
enum class PlotFinishType : int32_t {};

void Describe(Engine::EnumDescription<SceneType>& type);
void Describe(Engine::EnumDescription<ActionType>& type);
void Describe(Engine::EnumDescription<ConditionType>& type);
void Describe(Engine::EnumDescription<ForceType>& type);
void Describe(Engine::EnumDescription<PlotForceType>& type);
void Describe(Engine::EnumDescription<StartOperationType>& type);
void Describe(Engine::EnumDescription<MaskType>& type);
void Describe(Engine::EnumDescription<FocusType>& type);
void Describe(Engine::EnumDescription<ClickType>& type);
void Describe(Engine::EnumDescription<ArrowTowardsType>& type);
void Describe(Engine::EnumDescription<HintPositionType>& type);
void Describe(Engine::EnumDescription<DialogCharacterStyle>& type);
void Describe(Engine::EnumDescription<ModelShowRhythm>& type);
void Describe(Engine::EnumDescription<ModelHideRhythm>& type);
void Describe(Engine::EnumDescription<DialogButtonStatus>& type);
void Describe(Engine::EnumDescription<PlotFinishType>& type);

}  // namespace BTGuide::Editor::Config
