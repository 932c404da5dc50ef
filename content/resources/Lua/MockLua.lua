-- Runs before Main: the functions that the game calls in every frame must exist by then.
-- Whoever wants frames adds a function to one of these lists.
OnUpdate, OnLateUpdate, OnFixedUpdate = {}, {}, {}

local function CallAll(functions, ...)
  for _, each in ipairs(functions) do each(...) end
end

function Update(deltaTime, unscaledDeltaTime) CallAll(OnUpdate, deltaTime, unscaledDeltaTime) end
function LateUpdate() CallAll(OnLateUpdate) end
function FixedUpdate(fixedDeltaTime) CallAll(OnFixedUpdate, fixedDeltaTime) end
