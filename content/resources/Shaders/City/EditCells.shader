# The edit cells without a texture: each quarter of the texture coordinates is the colour of one status.
queue 2900
colour _Color 1 1 1 1
texture _MainTex
pass Default
fragment
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    if (uv.x < 0.5) return uv.y < 0.5 ? vec4(0.0) : vec4(0.81, 0.855, 0.67, 0.2);
    return uv.y < 0.5 ? vec4(0.325, 0.878, 0.176, 0.6) : vec4(0.85, 0.337, 0.337, 0.6);
  }
end
