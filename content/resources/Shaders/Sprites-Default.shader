# Pictures and texts: the texture times the colour.
queue 3000
texture _MainTex
colour _Color 1 1 1 1
# The depth test; 0 is off.
float _UIShaderZTest 4
vector _ClipRect -32767 -32767 32767 32767
pass Default LightMode=UniversalForward
