#include "client/bindings/script_classes.h"
#include "engine/canvas/canvas_pointer.h"
#include "engine/ui/packages/descriptor.h"
#include "engine/ui/packages/package.h"
#include "engine/ui/packages/pool.h"
#include "engine/ui/root.h"
#include "engine/ui/timer.h"
#include "engine/ui/transition.h"
#include "engine/ui/widgets/controls.h"
#include "engine/ui/widgets/labels.h"
#include "engine/ui/widgets/list.h"
#include "engine/ui/widgets/shapes.h"
#include "engine/ui/world_panel.h"
#include "lua/binder.h"

namespace QuarnCore::Client {
namespace {

void BindWidgetTree(Lua::Binder& binder) {
  using namespace Engine::Ui;
  // clang-format off
  binder.Class<Widget>("Ui.Widget")
      .Field("Name", &Widget::Name)
      .Field("Visible", &Widget::Visible)
      .Field("Touchable", &Widget::Touchable)
      .Field("Alpha", &Widget::Alpha)
      .Field("Angle", &Widget::Angle)
      .Field("Batching", &Widget::Batching)
      .Property("X", [](Widget& it) { return it.Position.X; }, [](Widget& it, float x) { it.Position.X = x; })
      .Property("Y", [](Widget& it) { return it.Position.Y; }, [](Widget& it, float y) { it.Position.Y = y; })
      .Property("Width", [](Widget& it) { return it.Size().X; })
      .Property("Height", [](Widget& it) { return it.Size().Y; })
      .Method("MoveTo", [](Widget& it, float x, float y) { it.Position = {x, y}; })
      .Method("SetSize", [](Widget& it, float width, float height) { it.SetSize({width, height}); })
      .Method("SetScale", [](Widget& it, float x, float y) { it.Scale = {x, y}; })
      .Method("SetPivot", [](Widget& it, float x, float y, bool isAnchor) { it.Pivot = {x, y}, it.PivotIsAnchor = isAnchor; })
      .Property("Parent", &Widget::Parent)
      .Property("Url", &Widget::Url)
      .Property("IsOnScreen", &Widget::IsOnScreen)
      .Property("IsDisposed", &Widget::IsDisposed)
      .Method("RemoveFromParent", &Widget::RemoveFromParent)
      .Method("Dispose", &Widget::Dispose)
      .Event("OnClick", &Widget::OnClick)
      .Event("OnRemoved", &Widget::OnRemoved);
  binder.Class<Group, Widget>("Ui.Group")
      .Constructor<>()
      .Field("Clips", &Group::Clips)
      .Field("Opaque", &Group::Opaque)
      .Method("Add", &Group::Add)
      .Method("Remove", &Group::Remove)
      .Method("Find", [](Group& it, std::string_view path) { return it.Find(path); })
      .Property("ChildCount", [](Group& it) { return std::ssize(it.Children()); })
      .Method("Child", [](Group& it, size_t index) { return index < it.Children().size() ? it.Children()[index] : nullptr; })
      .Method("Transition", &Group::TransitionNamed);
  binder.Class<Root, Group>("Ui.Root")
      .StaticProperty("Current", [] { return Root::Current(); })
      .StaticProperty("IsTouched", &Root::IsTouched)
      .Method("ShowPopup", &Root::ShowPopup)
      .Method("ClosePopups", &Root::ClosePopups);
  // clang-format on
}

void BindWidgetKinds(Lua::Binder& binder) {
  using namespace Engine::Ui;
  // clang-format off
  binder.Class<Shape, Widget>("Ui.Shape")
      .Constructor<>()
      .WriteOnly("Color", [](Shape& it, std::string_view color) { it.Look.Fill = ReadColor(color), it.Look.FillBelow.reset(); })
      .WriteOnly("Corner", [](Shape& it, float radius) { it.Look.Corner = radius; });
  binder.Class<Image, Widget>("Ui.Image")
      .Constructor<>()
      .Property("Source", &Image::Source, &Image::SetSource)
      .WriteOnly("Color", [](Image& it, std::string_view color) { it.Tint = ReadColor(color); });
  binder.Class<Label, Widget>("Ui.Label")
      .Constructor<>()
      .Property("Text", &Label::Content, &Label::SetContent)
      .Property("Font", &Label::FontName, &Label::SetFontName)
      .Property("FontSize", [](Label& it) { return it.Look.Size; }, [](Label& it, float size) { it.Look.Size = size; })
      .WriteOnly("Color", [](Label& it, std::string_view color) { it.Look.Ink = ReadColor(color); });
  binder.Class<RichLabel, Label>("Ui.RichLabel").Constructor<>();
  binder.Class<TextBox, Label>("Ui.TextBox")
      .Constructor<>()
      .Method("Select", &TextBox::Select)
      .Method("ReplaceSelection", &TextBox::ReplaceSelection)
      .Event("OnEdited", &TextBox::OnEdited);
  binder.Class<Button, Group>("Ui.Button")
      .Property("Title", &Button::Title, &Button::SetTitle)
      .Property("Icon", &Button::Icon, &Button::SetIcon);
  binder.Class<Bar, Group>("Ui.Bar")
      .Field("Value", &Bar::Value)
      .Field("Max", &Bar::Max);
  binder.Class<List, Group>("Ui.List")
      .Field("ItemUrl", &List::ItemUrl)
      .Field("ItemRenderer", &List::ItemRenderer)
      .Property("ItemCount", &List::ItemCount, &List::SetItemCount)
      .Method("ScrollTo", [](List& it, float x, float y) { it.SetScroll({x, y}); });
  // clang-format on
}

void BindWidgetServices(Lua::Binder& binder) {
  using namespace Engine::Ui;
  binder.Class<Transition>("Ui.Transition")
      .Method("Play", &Transition::Play)
      .Method("Stop", &Transition::Stop)
      .Field("Paused", &Transition::Paused)
      .Property("IsPlaying", &Transition::IsPlaying);
  binder.Class<Timer>("Ui.Timer")
      .Static("After", &Timer::After)
      .Static("Every", &Timer::Every)
      .Static("Stop", &Timer::Stop);
  binder.Class<Factory>("Ui.Factory").Static("Make", [](std::string_view url) { return Factory::Make(url); });
  binder.Class<Pool>("Ui.Pool")
      .Constructor<>()
      .Method("Take", &Pool::Take)
      .Method("Give", &Pool::Give)
      .Method("Clear", &Pool::Clear)
      .Property("Count", &Pool::Count);
}

void BindSceneVisuals(Lua::Binder& binder) {
  using namespace Engine;
  binder.Described<Renderer>();
  binder.Described<ShapeRenderer>();
  binder.Described<TextMesh>();
  binder.Described<Ui::WorldPanel>()
      .Method("Build", &Ui::WorldPanel::Build)
      .Property("Content", &Ui::WorldPanel::Content);
  binder.Described<CanvasRect>();
  binder.Described<CanvasElement>();
  binder.Described<CanvasImage>();
  binder.Described<CanvasText>();
  binder.Described<CanvasToggle>().Event("OnChanged", &CanvasToggle::OnChanged);
  binder.Struct<PointerEvent>("Ui.PointerEvent")
      .Property("X", [](PointerEvent& it) { return it.Position.X; })
      .Property("Y", [](PointerEvent& it) { return it.Position.Y; })
      .Property("DeltaX", [](PointerEvent& it) { return it.Delta.X; })
      .Property("DeltaY", [](PointerEvent& it) { return it.Delta.Y; });
}

}  // namespace

void BindWidgets(Lua::Binder& binder) {
  BindWidgetTree(binder);
  BindWidgetKinds(binder);
  BindWidgetServices(binder);
  BindSceneVisuals(binder);
}

}  // namespace QuarnCore::Client
