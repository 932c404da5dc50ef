#pragma once

#include <cstdint>

#include "engine/values/EnumInfo.h"

// The designers' words for the numbers in guide trees. The tasks store plain integers and only the scripts give them a
// meaning, so the members exist as names alone and not in C++.
namespace BTGuide::Editor::Config {

enum class SceneType : int32_t {};
enum class ActionType : int32_t {};
enum class ConditionType : int32_t {};
enum class ForceType : int32_t {};
enum class PlotForceType : int32_t {};
enum class StartOperationType : int32_t {};
enum class MaskType : int32_t {};
enum class FocusType : int32_t {};
enum class ClickType : int32_t {};
enum class ArrowTowardsType : int32_t {};
enum class HintPositionType : int32_t {};
enum class DialogCharacterStyle : int32_t {};
enum class ModelShowRhythm : int32_t {};
enum class ModelHideRhythm : int32_t {};
enum class DialogButtonStatus : int32_t {};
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
