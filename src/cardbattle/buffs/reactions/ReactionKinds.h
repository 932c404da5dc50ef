#pragma once

class BuffRegistry;

void AddReactionKinds(BuffRegistry& kinds);
