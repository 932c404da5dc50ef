# A button with its looks: usual, light, dark or grey.
queue 3000
texture _MainTex
colour _Color 1 1 1 1
float _UIShaderZTest 4
pass Default LightMode=UniversalForward
