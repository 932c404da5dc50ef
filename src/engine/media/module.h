/*
 * Declares the call that registers the media classes and their file kinds.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeMedia(ClassRegistry& registry);

}  // namespace Engine
