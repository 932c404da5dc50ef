# Invisible by itself: the pipeline's refraction finds it by its pass, and draws it with a material of its own.
queue 3000
colour _Color 1 1 1 0
pass Default LightMode=Refraction
