/*
 * Declares DescribeControls, for which a forward declaration of ClassRegistry is enough.
 */
#pragma once

namespace Engine {

class ClassRegistry;

void DescribeControls(ClassRegistry& registry);

}  // namespace Engine
