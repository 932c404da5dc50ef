# A picture over which a beam of light runs.
queue 3000
texture _MainTex
colour _Color 1 1 1 1
pass Default LightMode=UniversalForward
