# A highlighted button.
queue 3000
texture _MainTex
pass Default
fragment
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return vec4(pixel.rgb * 1.3, pixel.a);
  }
end
