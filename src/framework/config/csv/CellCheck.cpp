/*
 * Keeps the calling thread's CellCheck in a thread-local pointer, set on construction and cleared
 * on destruction.
 */
#include "framework/config/csv/CellCheck.h"

namespace MavoGame {
namespace {

thread_local CellCheck* t_check = nullptr;

}  // namespace

CellCheck::CellCheck() {
  t_check = this;
}
CellCheck::~CellCheck() {
  t_check = nullptr;
}
CellCheck* CellCheck::Current() {
  return t_check;
}

}  // namespace MavoGame
