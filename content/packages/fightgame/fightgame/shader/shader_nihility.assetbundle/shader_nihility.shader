# A unit as a shape of one colour.
queue 3000
texture _MainTex
colour _TintColor 1 1 1 1
pass Default
fragment
  uniform vec4 _TintColor;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour;
    return vec4(_TintColor.rgb, pixel.a * _TintColor.a);
  }
end
