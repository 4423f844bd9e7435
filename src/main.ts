import { routes } from 'vue-router/auto-routes'
console.log(routes)
