# A unit of the card battle: it reddens when it is hit, and stays lit while a focus dims the scene.
colour _Color 1 1 1 1
colour _RColor 1 1 1 1
colour _SkillStateLightCof 1 1 1 1
texture _MainTex
pass Default
fragment
  uniform vec4 _RColor;
  uniform vec4 _SkillStateLightCof;
  uniform vec4 _SkillStateDarkCof;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec4 light = _SkillStateDarkCof.a > 0.0 ? _SkillStateDarkCof * _SkillStateLightCof : vec4(1.0);
    return colour * _Color * _RColor * min(light, 1.0);
  }
end
