# One step of the backdrop's blur: the mean of four diagonal samples. "_offset" is a global value, so it has no default here.
texture _MainTex
pass Default
fragment
  uniform float _offset;
  uniform vec4 _MainTex_TexelSize;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec2 rising = _MainTex_TexelSize.xy * _offset, falling = vec2(rising.x, -rising.y);
    vec4 sum = texture(_MainTex, uv + rising) + texture(_MainTex, uv - rising) +
               texture(_MainTex, uv + falling) + texture(_MainTex, uv - falling);
    return vec4(sum.rgb / 4.0, 1.0);
  }
end
