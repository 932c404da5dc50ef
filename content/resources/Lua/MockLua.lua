-- Runs before Main: the functions that the game calls in every frame must exist by then.
-- Whoever wants frames adds a function to one of these lists.
OnUpdate, OnLateUpdate, OnFixedUpdate = {}, {}, {}

-- An error in one function doesn't keep the others from running. The host logs what is raised at the end.
local function CallAll(functions, ...)
  local errors
  for _, each in ipairs(functions) do
    local hasSucceeded, message = xpcall(each, debug.traceback, ...)
    if not hasSucceeded then errors = errors and errors .. "\n" .. message or message end
  end
  if errors then error(errors, 0) end
end

function Update(deltaTime, unscaledDeltaTime) CallAll(OnUpdate, deltaTime, unscaledDeltaTime) end
function LateUpdate() CallAll(OnLateUpdate) end
function FixedUpdate(fixedDeltaTime) CallAll(OnFixedUpdate, fixedDeltaTime) end
