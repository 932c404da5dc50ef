# Meadows, with a faint grid along the cells of the fog.
pass Default
fragment
  vec4 Fragment(vec2 uv, vec4 colour, vec3 world) {
    vec2 cell = uv * vec2(340.0, 160.0);
    float meadow = 0.5 + 0.25 * (sin(cell.x * 0.21 + sin(cell.y * 0.3)) + sin(cell.y * 0.27 + cell.x * 0.09));
    vec2 toLine = abs(fract(cell - 0.5) - 0.5) / fwidth(cell);
    float line = 1.0 - min(min(toLine.x, toLine.y), 1.0);
    return vec4(mix(vec3(0.47, 0.66, 0.36), vec3(0.63, 0.75, 0.43), meadow) * (1.0 - 0.07 * line), 1.0);
  }
end
