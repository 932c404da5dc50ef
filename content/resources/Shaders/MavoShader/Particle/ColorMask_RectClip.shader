# Particles, which the keyword _PARTICILE_CLIP cuts off outside of an area.
queue 3000
texture _MainTex
colour _TintColor 0.5 0.5 0.5 0.5
vector _Area 0 0 1 1
pass Default LightMode=UniversalForward
fragment
  uniform vec4 _TintColor, _Area;
  uniform bool _PARTICILE_CLIP;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    if (_PARTICILE_CLIP && (any(lessThan(world.xy, _Area.xy)) || any(greaterThan(world.xy, _Area.zw)))) discard;
    return texture(_MainTex, uv) * colour * _TintColor * 2.0;
  }
end
