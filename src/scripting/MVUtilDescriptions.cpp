#include "scripting/MVUtil.h"

#include "engine/values/TypeInfo.h"

void MVUtil::Describe(Engine::TypeInfo<MVUtil>& type) {
  type.Constructor<>();
  DescribeReports(type);
  DescribeDevice(type);
  DescribeProgram(type);
  DescribeAccount(type);
  DescribeMessages(type);
  DescribeWebViews(type);
  DescribeScene(type);
}
