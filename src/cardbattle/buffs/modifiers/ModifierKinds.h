#pragma once

class BuffRegistry;

void AddModifierKinds(BuffRegistry& kinds);
