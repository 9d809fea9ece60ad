/*
 * Holds the untemplated parts of the ordered containers and SafeSort: helpers that turn a key's
 * text into an exception, and a sort that rearranges indexes only and reaches the elements through
 * a callback.
 */
#include "platform/core/containers.h"

#include <numeric>

namespace platform::containers {

void ThrowKeyNotFound(std::string_view key) { throw KeyNotFoundError("no entry for '" + std::string(key) + "'"); }
void ThrowDuplicateKey(std::string_view key) {
  throw DuplicateKeyError("duplicate entry for '" + std::string(key) + "'");
}

// A bottom-up merge sort: indexes stay in range even if the comparison contradicts itself.
std::vector<std::size_t> SortedOrder(std::size_t count, const void* context,
                                     bool (*less)(const void* context, std::size_t a, std::size_t b)) {
  std::vector<std::size_t> order(count), merged(count);
  std::iota(order.begin(), order.end(), std::size_t{0});
  for (std::size_t width = 1; width < count; width *= 2) {
    for (std::size_t start = 0; start < count; start += 2 * width) {
      std::size_t middle = std::min(start + width, count), end = std::min(start + 2 * width, count);
      std::size_t left = start, right = middle;
      for (std::size_t i = start; i < end; ++i) {
        // The right run wins only if its element is strictly less, so equal elements keep their
        // order. A run without a partner has middle equal to end and is just copied.
        bool takeRight = left == middle || (right < end && less(context, order[right], order[left]));
        merged[i] = order[takeRight ? right++ : left++];
      }
    }
    order.swap(merged);
  }
  return order;
}

}  // namespace platform::containers
