# The dragon.
texture _MainTex
colour _Color 1 1 1 1
pass Default LightMode=UniversalForward
