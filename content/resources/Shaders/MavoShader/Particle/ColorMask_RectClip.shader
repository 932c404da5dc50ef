# Particles, which the keyword _PARTICILE_CLIP cuts off outside of an area.
queue 3000
texture _MainTex
colour _TintColor 0.5 0.5 0.5 0.5
vector _Area 0 0 1 1
pass Default LightMode=UniversalForward
