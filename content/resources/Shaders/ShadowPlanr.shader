# The shape of a model, flat on the ground.
queue 2450
colour _ShadowColor 0 0 0 0.5
pass ShadowPlanr LightMode=ShadowPlanr
