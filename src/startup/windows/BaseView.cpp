/*
 * Empties the view's own table in place, if there is one.
 */
#include "startup/windows/BaseView.h"

#include "engine/values/Dictionary.h"

void BaseView::ClearParam() {
  if (m_param) m_param.Items().Clear();
}
