-- Brings the content up to date, in the phases that the loading screen goes through:
--
--   ./run --script content/examples/update.lua
--
-- The game's own loading leaves nothing to fetch. To see downloads, skip it: while another game runs with its server, add
-- `--server 127.0.0.1:27500` and a new `--data` folder.

local function Download(phase)
  local done, total = AssetUpdateManager.GetUpdateProgress()
  print(string.format("%s: %d bytes to fetch", phase, total))
  while not AssetUpdateManager.IsFinishedBaseUpdate() do
    coroutine.yield()
    local now = AssetUpdateManager.GetUpdateProgress()
    if now ~= done then print(string.format("  %d of %d", now, total)) end
    done = now
  end
  AssetUpdateManager.InitDownLoadSize()
end

local function Update()
  -- The answer to "init" carries the meta, which says what the content server has.
  local isAnswered
  local request = NetReq("init", 2005, 1)
  request.m_suc_callback = function() isAnswered = true end
  request.m_fail_callback = function() isAnswered = false end
  NetSocketProtocol.AddRequest(request)
  while isAnswered == nil do coroutine.yield() end
  if not isAnswered then print("The server doesn't answer; the content stays as it is.") end

  -- The game has started with what was on the device, so the update begins anew.
  AssetUpdateManager.UnInit()
  AssetUpdateManager.Init()
  AssetUpdateManager.LoadMeta()
  Download("packages")
  AssetUpdateManager.CheckBaseFile({})
  AssetUpdateManager.UpdatePkgVersion()
  Download("forced files")
  AssetUpdateManager.SaveLocalAssetsInfo()

  print(require("sample.Greeting").words)
end

local update = coroutine.create(Update)
table.insert(OnUpdate, function()
  if coroutine.status(update) == "dead" then return Engine.Application.Quit() end
  assert(coroutine.resume(update))
end)
