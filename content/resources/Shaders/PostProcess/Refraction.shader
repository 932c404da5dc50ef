# Heat haze: shows what lies behind an object, rippled by a number of pixels.
queue 3000
float _Ripple 4
pass Default
fragment
  uniform sampler2D _RefrationTex;
  uniform vec4 _RefrationTex_TexelSize;
  uniform float _Ripple, _Time;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec2 pixel = gl_FragCoord.xy + _Ripple * sin(gl_FragCoord.yx / 8.0 + _Time * 4.0);
    return vec4(texture(_RefrationTex, pixel * _RefrationTex_TexelSize.xy).rgb, 1.0);
  }
end
