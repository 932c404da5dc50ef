# A fighter: it can fade, dissolve and take a tint.
texture _MainTex
colour _Color 1 1 1 1
colour _Tint 1 1 1 1
float _AlphaCof 1
float _Clip 0
pass Default LightMode=UniversalForward
pass Shadow LightMode=ShadowPlanr
