# The whole picture goes dark, or comes back, within a time.
queue 4000
texture _MainTex
float _Duration 1
float _StartTime 0
float _FadeIn 1
pass Default
fragment
  uniform float _Time, _Duration, _StartTime, _FadeIn;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    float progress = _Duration > 0.0 ? clamp((_Time - _StartTime) / _Duration, 0.0, 1.0) : 1.0;
    vec4 picture = texture(_MainTex, uv);
    return vec4(picture.rgb * mix(1.0 - progress, progress, _FadeIn), picture.a);
  }
end
