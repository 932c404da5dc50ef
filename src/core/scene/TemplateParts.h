#pragma once

#include <string_view>

#include "core/scene/NodeWork.h"
#include "engine/values/Vectors.h"

// A template may lack any of its parts, and scripts may destroy them. A part that is missing is passed over, by these
// and by SetActiveSelf.
Engine::Node* FindPart(Engine::Node* root, std::string_view path);
void SetPartText(Engine::Node* part, std::string_view text);
void PlacePart(Engine::Node* part, Engine::Vector2 anchoredPosition);
