queue 3000
colour _Color 1 1 1 1
texture _MainTex
