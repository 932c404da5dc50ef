# The whole picture goes dark, or comes back, within a time.
queue 4000
texture _MainTex
float _Duration 1
float _StartTime 0
float _FadeIn 1
pass Default
