# Texture times colour, without blending.
colour _Color 1 1 1 1
texture _MainTex
pass Default
