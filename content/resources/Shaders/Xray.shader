# One colour for what something else hides.
queue 3000
colour _Color 0.4 0.7 1 0.5
float _UIShaderZTest 5
pass Default LightMode=UniversalForward
