# A picture that pulses.
queue 3000
texture _MainTex
pass Default
fragment
  uniform float _Time;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return vec4(pixel.rgb * (0.85 + 0.15 * sin(_Time * 6.0)), pixel.a);
  }
end
