# The province fog: drifting clouds where the mask has alpha 0.5, with rounded edges, and the twinkling cells over them.
queue 3100
colour _Color 0.8 0.84 0.9 0.97
texture _MaskTex
texture _FlashTex1
pass Default
fragment
  uniform sampler2D _MaskTex;
  uniform sampler2D _FlashTex1;
  uniform vec4 _MaskTex_TexelSize;
  uniform float _Time;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    float fog = 0.0;
    for (int i = 0; i < 9; ++i) {
      fog += texture(_MaskTex, uv + vec2(i % 3 - 1, i / 3 - 1) * 1.5 * _MaskTex_TexelSize.xy).a / 4.5;
    }
    vec2 drift = world.xz + 0.15 * _Time;
    float cloud = sin(drift.x * 1.3 + 1.5 * sin(drift.y * 1.1)) * sin(drift.y * 1.9 + sin(drift.x * 0.7));
    vec4 flash = texture(_FlashTex1, uv);
    return vec4(mix(_Color.rgb + 0.04 * cloud, flash.rgb, flash.a), smoothstep(0.15, 0.9, fog) * _Color.a);
  }
end
