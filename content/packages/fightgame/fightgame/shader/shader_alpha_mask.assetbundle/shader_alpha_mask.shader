# A picture with the outline of another.
queue 3000
texture _MainTex
texture _Mask
pass Default
fragment
  uniform sampler2D _Mask;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return vec4(pixel.rgb, pixel.a * texture(_Mask, uv).a);
  }
end
