/*
 * Registers four operations on the older kit's widgets under their script names, in one chain of
 * Add calls.
 */
#include "ui/facade/ScriptOperations.h"
#include "ui/facade/kit/OlderWidgets.h"

void UiFacade::DescribeKitOperations(ScriptOperations& operations) {
  operations.Add<MVUINew::SetDragCallback>("SetDragCallback")
      .Add<MVUINew::SetBtnGray>("SetBtnGray")
      .Add<MVUINew::StartCurveMove>("StartCurveMove", nullptr)
      .Add<MVUINew::TweenLabel>("TweenLabel");
}
