# A model in its colours, or in grey.
texture _MainTex
colour _Color 1 1 1 1
int _IsGray 0
pass Default LightMode=UniversalForward
fragment
  uniform int _IsGray;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 pixel = texture(_MainTex, uv) * colour * _Color;
    return _IsGray == 0 ? pixel : vec4(vec3(dot(pixel.rgb, vec3(0.299, 0.587, 0.114))), pixel.a);
  }
end
