#pragma once

#include <string_view>

// Tells the loggers where their lines go, as the built-in text "log4net" says:
//
//   <appender name="Reports" type="HttpAppender">
//     <HttpEndpoint value="{addresses.exceptionReports}" />     {names} are settings of the installation
//   </appender>
//   <logger name="ExceptionLogger" level="DEBUG"> <appender-ref ref="Reports" /> </logger>
class LoggingConfiguration {
 public:
  static void Configure();
  static void Configure(std::string_view xml);
  // The loggers stop, and the threads that send their lines end. main calls it before it returns; an exit from
  // elsewhere does it, too, but a little late for a first request that is just going out.
  static void Close();
};
