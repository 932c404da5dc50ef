# The fog around the city, over its 75 x 75 cells. Bricks with the code 60 are fog, and the latest change dissolves within a
# second. Cells of an open brick that are still unexplored keep a thin veil.
queue 3100
colour _Color 0.8 0.84 0.9 1
texture _ExploredTex
texture _ExploredOffset
pass Default
fragment
  uniform sampler2D _ExploredTex;
  uniform sampler2D _ExploredOffset;
  uniform float _StartExploreTime;
  uniform float _Time;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 codes = texelFetch(_ExploredOffset, ivec2(uv * 75.0) + ivec2(12, 24), 0) * 255.0;
    vec2 bricks = vec2(codes.g < 65.0 || codes.g > 254.0, codes.a < 65.0);  // a brick that never changed has 255 in green
    vec2 fog = max(bricks, 0.4 * texture(_ExploredTex, uv).ba);
    return vec4(_Color.rgb, _Color.a * mix(fog.x, fog.y, clamp(_Time - _StartExploreTime, 0.0, 1.0)));
  }
end
