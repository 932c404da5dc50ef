# A unit: the views tint it, and a portrait dissolves it.
colour _Color 1 1 1 1
colour _Tint 1 1 1 1
float _Clip 0
texture _MainTex
pass Default
fragment
  uniform vec4 _Tint;
  uniform float _Clip;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    if (fract(world.y * 8.0) < _Clip) discard;
    return texture(_MainTex, uv) * colour * _Color * _Tint;
  }
end
