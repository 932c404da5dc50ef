# Shows the part of the grabbed backdrop that lies behind a graphic, tinted by its colour.
queue 3000
colour _Color 1 1 1 1
pass Default
fragment
  uniform sampler2D _GrabPassTexture;
  uniform vec4 _Screen_TexelSize;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    // The screen may have had another size when the backdrop was grabbed.
    return texture(_GrabPassTexture, gl_FragCoord.xy * _Screen_TexelSize.xy) * colour * _Color;
  }
end
