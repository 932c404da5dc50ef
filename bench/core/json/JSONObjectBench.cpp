/*
 * Compares parsing and printing by JSONObject with the same work by rapidjson, on one text that
 * JSONObject itself builds and prints. Each iteration runs both, but only the time of JSONObject
 * is reported as the benchmark's own; the other goes into the ratio.
 */
#include <benchmark/benchmark.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <chrono>

#include "core/json/JSONObject.h"

namespace {

// 1 MB in the manner of the game's tables: rows with ids, names, factors and lists of numbers.
std::string MakeTables() {
  JSONObject tables(JSONObject::Type::OBJECT);
  // The count of rows ends the loop, and each id adds one row, so the ids run from 1 to 4000.
  for (int id = 1; tables.list_count() < 4000; ++id) {
    JSONObject row(JSONObject::Type::OBJECT);
    row.AddField("id", 1000000 + id);
    row.AddField("name", "STRING" + std::to_string(id * 7));
    row.AddField("quality", id % 5);
    // Gives numbers with fractions, such as 0.175 for id 1, so that reading and printing decimals
    // is part of the work.
    row.AddField("rate", id / 8.0 + 0.05);
    row.AddField("isOpen", id % 3 == 0);
    row.AddField("description", "Raises the damage of STRING" + std::to_string(id) + " for 5 seconds");
    JSONObject costs(JSONObject::Type::ARRAY);
    for (int level = 1; level <= 12; ++level) costs.Add(level * id * 10);
    row.AddField("costs", costs);
    tables.AddField(std::to_string(id), row);
  }
  return tables.print();
}

size_t ParseAndPrint(const std::string& text) {
  return JSONObject(text).print().size();
}

size_t ParseAndPrintPlain(const std::string& text) {
  rapidjson::Document document;
  document.Parse(text.data(), text.size());
  rapidjson::StringBuffer buffer;
  rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
  document.Accept(writer);
  return buffer.GetSize();
}

// Both ways are called through the same kind of function pointer, and the size they return is kept
// so that the work cannot be optimized away.
double SecondsOf(size_t (*work)(const std::string&), const std::string& text) {
  const auto start = std::chrono::steady_clock::now();
  benchmark::DoNotOptimize(work(text));
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Both by turns, so that whatever else the machine does hits them alike.
void JSONObject_ParseAndPrint(benchmark::State& state) {
  const std::string text = MakeTables();
  double own = 0, plain = 0;
  for (auto _ : state) {
    const double seconds = SecondsOf(ParseAndPrint, text);
    state.SetIterationTime(seconds);
    // Sums rather than best times: the ratio weighs all iterations, and turns taken close together
    // share the same disturbances.
    own += seconds;
    plain += SecondsOf(ParseAndPrintPlain, text);
  }
  // Counts the text once per iteration, although it is both read and printed.
  state.SetBytesProcessed(state.iterations() * text.size());
  state.counters["times_rapidjson"] = own / plain;
}
BENCHMARK(JSONObject_ParseAndPrint)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
