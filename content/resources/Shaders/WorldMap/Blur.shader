# One step of the blur tool: along x, then along y.
float _BlurRadius 1
texture _MainTex
pass Horizontal
fragment
  uniform float _BlurRadius;
  uniform vec4 _MainTex_TexelSize;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec2 reach = vec2(1.0, 0.0) * _BlurRadius * _MainTex_TexelSize.xy;
    return (texture(_MainTex, uv - reach) + 2.0 * texture(_MainTex, uv) + texture(_MainTex, uv + reach)) / 4.0;
  }
end
pass Vertical
fragment
  uniform float _BlurRadius;
  uniform vec4 _MainTex_TexelSize;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec2 reach = vec2(0.0, 1.0) * _BlurRadius * _MainTex_TexelSize.xy;
    return (texture(_MainTex, uv - reach) + 2.0 * texture(_MainTex, uv) + texture(_MainTex, uv + reach)) / 4.0;
  }
end
