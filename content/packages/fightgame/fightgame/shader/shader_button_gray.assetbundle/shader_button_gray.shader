# A disabled button.
queue 3000
texture _MainTex
pass Default
fragment
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return vec4(vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), pixel.a);
  }
end
