#pragma once

namespace Engine {

struct AssetFile;
struct DescriptionLine;
class PropertyValues;

// Reads a line of a shader or material: "float _Cutoff 0.5", "int _Mode 2", "colour _Color 1 1 1 1",
// "vector _Area 0 0 1 1", "texture _MainTex UI/Foo/bar". False when the line is about something else.
bool ReadProperty(const DescriptionLine& line, const AssetFile& file, PropertyValues& values);

}  // namespace Engine
