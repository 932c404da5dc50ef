# Smears the picture along the lines to a centre. The radius is the share of that way which the samples cover.
texture _MainTex
float _BlurRadius 0
float _RadialCenter_X 0.5
float _RadialCenter_Y 0.5
pass Default
fragment
  uniform float _BlurRadius, _RadialCenter_X, _RadialCenter_Y;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    const int kSamples = 12;
    vec2 stride = (vec2(_RadialCenter_X, _RadialCenter_Y) - uv) * _BlurRadius / float(kSamples);
    vec4 sum = vec4(0.0);
    for (int i = 0; i < kSamples; ++i) sum += texture(_MainTex, uv + stride * float(i));
    return sum / float(kSamples);
  }
end
