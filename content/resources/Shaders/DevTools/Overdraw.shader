# One faint colour for every fragment, hidden or not, so that a pixel gets more of it each time that it is drawn.
queue 3000
colour _Color 1 1 1 0.1
float _UIShaderZTest 8
pass Default
fragment
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) { return _Color; }
end
