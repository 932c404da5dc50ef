# Figures and buildings. A figure that fades out dissolves, so that it stays opaque.
colour _Color 1 1 1 1
float _Opacity 1
texture _MainTex
pass Default
fragment
  uniform float _Opacity;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    if (fract(world.y * 20.0) > _Opacity) discard;
    return texture(_MainTex, uv) * colour * _Color;
  }
end
