-- The home window, and the way from it to each scene and back.
--
-- A scene is a module in Scenes/ with `Open()` and `Close()`. `Close` may come at any moment, from the back button or from a
-- reload, and leaves nothing behind. A scene that has to wait before it can open also has `Prepare(done)`.
local Home = {}

local Windows = require("Windows")

local SCENES = {
  { module = "City", title = "City", text = "Send a worker, and watch the townspeople" },
  { module = "WorldMap", title = "World map", text = "Lift the fog around two alliances" },
  { module = "Battle", title = "Card battle", text = "Lead five heroes through two waves" },
  { module = "Arena", title = "Fight", text = "Beat the ogre with stick and buttons" },
  { module = "Story", title = "Story", text = "Enter the village and build a farm" },
  { module = "Shop", title = "Shop", text = "Buy gems with play money" },
  { module = "Lists", title = "Lists", text = "Try the widgets in four windows" },
  { module = "Reload", title = "Reload", text = "Restart the scripts in place" },
}
local CARD_STEP = Engine.Vector2(300, 262)

local visit -- while the player is in a scene: its `scene`, the `bar` over it, and `isOpen`

local function Visit(module)
  local scene = require("Scenes." .. module)
  local this = { scene = scene, bar = Engine.Resources.Instantiate(Engine.Resources.Load("UI/Home/Bar")) }
  visit = this
  this.bar.name = "SceneBar"
  this.bar:Find("back"):GetComponent("Button").clicked:Add(function() Home.Open() end)
  Windows.Close("Home")

  local function OpenScene()
    if visit ~= this then return end -- the player has not waited
    this.isOpen = true
    scene.Open()
  end
  if scene.Prepare then scene.Prepare(OpenScene) else OpenScene() end
end

local function AddCard(cards, entry, x, y)
  local card = Engine.Resources.Instantiate(Engine.Resources.Load("UI/Home/Card"), cards)
  card.name = entry.module
  card.localPosition = Engine.Vector3(x * CARD_STEP.x, y * CARD_STEP.y, 0)
  local icon = card:Find("icon"):GetComponent("Image")
  icon.sprite = Engine.Resources.Load("Atlas/Sample"):Find(entry.module)
  icon.enabled = icon.sprite ~= nil -- it would be a white square
  Windows.SetText(card, "title", entry.title)
  Windows.SetText(card, "text", entry.text)
end

-- The window has room for two rows of four. Further cards make all of them smaller.
local function AddCards(cards)
  local columns = math.max(4, math.ceil(math.sqrt(2 * #SCENES)))
  local rows = math.ceil(#SCENES / columns)
  local scale = math.min(4 / columns, 2 / rows)
  cards.localScale = Engine.Vector3(scale, scale, 1)
  for index, entry in ipairs(SCENES) do
    local column, row = (index - 1) % columns, (index - 1) // columns
    AddCard(cards, entry, column - (columns - 1) / 2, (rows - 1) / 2 - row)
  end
end

-- Leaves the scene, if one is open. `news`, which may be nil, says how it has ended.
function Home.Open(news)
  Home.Close()
  local window = Windows.Open("Home", Visit)
  AddCards(window:Find("cards"))
  require("Fight").FetchPicture()
  if news then Windows.SetText(window, "news", news) end
end

function Home.Close()
  Windows.Close("Home")
  local ended = visit
  visit = nil
  if not ended then return end
  Engine.Scene.DestroyNow(ended.bar)
  if ended.isOpen then ended.scene.Close() end
end

-- For the open scene: a line at the top of the screen, and a button beside the back button.
function Home.ShowHint(text)
  visit.bar:Find("hint"):SetActive(true)
  Windows.SetText(visit.bar, "hint/label", text)
end

function Home.ShowNextButton(onTap)
  visit.bar:Find("next"):SetActive(true)
  visit.bar:Find("next"):GetComponent("Button").clicked:Add(onTap)
end

return Home
