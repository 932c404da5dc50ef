# The mask is blurred already, and its alpha is 1 for fog.
queue 3100
colour _Color 0.8 0.84 0.9 1
texture _MaskTex
pass Default
fragment
  uniform sampler2D _MaskTex;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) { return vec4(_Color.rgb, _Color.a * texture(_MaskTex, uv).a); }
end
