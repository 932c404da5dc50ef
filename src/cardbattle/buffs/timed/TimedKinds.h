#pragma once

class BuffRegistry;

void AddTimedKinds(BuffRegistry& kinds);
