# A model in its colours, or in grey.
texture _MainTex
colour _Color 1 1 1 1
int _IsGray 0
pass Default LightMode=UniversalForward
