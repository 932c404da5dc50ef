# A fighter: it can fade, dissolve and take a tint.
texture _MainTex
colour _Color 1 1 1 1
colour _Tint 1 1 1 1
float _AlphaCof 1
float _Clip 0
pass Default LightMode=UniversalForward
fragment
  uniform vec4 _Tint;
  uniform float _AlphaCof, _Clip;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    // Opaque things are not blended, so they fade by losing pixels.
    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
    if (noise >= _AlphaCof || noise < _Clip) discard;
    return texture(_MainTex, uv) * colour * _Color * _Tint;
  }
end
pass Shadow LightMode=ShadowPlanr
