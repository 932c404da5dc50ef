# Shows the part of the grabbed backdrop that lies behind a graphic, tinted by its colour.
queue 3000
colour _Color 1 1 1 1
pass Default
fragment
  uniform sampler2D _GrabPassTexture;
  uniform vec4 _GrabPassTexture_TexelSize;
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    // The grab has a quarter of the screen's size.
    return texture(_GrabPassTexture, gl_FragCoord.xy * _GrabPassTexture_TexelSize.xy / 4.0) * colour * _Color;
  }
end
