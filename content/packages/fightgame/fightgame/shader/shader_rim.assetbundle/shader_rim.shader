# A unit that glows.
queue 3000
texture _MainTex
colour _RimColor 0.4 0.4 0.4 0
pass Default
fragment
  uniform vec4 _RimColor;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return pixel + _RimColor;
  }
end
