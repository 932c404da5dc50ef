/*
 * Declares the function that describes telemetry to a class registry.
 */
#pragma once

namespace Engine {
class ClassRegistry;
}

void DescribeTelemetry(Engine::ClassRegistry& registry);
