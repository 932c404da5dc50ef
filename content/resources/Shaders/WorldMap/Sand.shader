# The sand around the city: from the mask's red, as it lay before the latest unlock, to its green.
queue 3100
colour _Color 0.87 0.76 0.5 1
texture _ExploredTex
float _StartExploreTime 2
float _EndExploreTime 2
pass Default
fragment
  uniform sampler2D _ExploredTex;
  uniform float _StartExploreTime;
  uniform float _EndExploreTime;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 sand = texture(_ExploredTex, uv);
    float passed = _StartExploreTime < _EndExploreTime ? max(_StartExploreTime, 0.0) / _EndExploreTime : 1.0;
    return vec4(_Color.rgb, _Color.a * mix(sand.r, sand.g, passed));
  }
end
