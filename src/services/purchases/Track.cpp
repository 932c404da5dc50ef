/*
 * Sends one line to each channel whose bit is set in the mask, so a single call may reach several;
 * a mask of 0 sends nothing.
 */
#include "services/purchases/Track.h"

#include "base/runtime/Debuger.h"
#include "telemetry/LogManager.h"
#include "telemetry/LogUtil.h"
#include "telemetry/UDPSender.h"

void Services::Track(unsigned channels, const std::string& line) {
  if (channels & kToConsole) Debuger::LogError(line);
  if (channels & kToOperationLog) LogUtil::OperateLog(line);
  if (channels & kToBehaviourLog) LogManager::CBLog(CB_LOG_TYPE::IAP, line);
  if (channels & kToDatagram) UDPSender::sendMessage(line);
}
