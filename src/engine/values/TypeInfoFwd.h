#pragma once

// What a header needs to declare a Describe function. The file that defines it includes TypeInfo.h.
namespace Engine {

class ClassRegistry;
template <class Class>
class TypeInfo;
template <class E>
class EnumDescription;

}  // namespace Engine
